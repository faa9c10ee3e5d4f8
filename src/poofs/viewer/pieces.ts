export { BoofReplyThreadSheet } from './BoofReplyThreadSheet';
export { BoofViewerModal } from './BoofViewerModal';
