import { lazyDoor } from '@/core/shell/lazyDoor';
import { CoverComing } from '@/core/shell/ScreenComing';
import type { BoofReplyThreadSheetProps } from './viewer/BoofReplyThreadSheet';
import type { BoofViewerModalProps } from './viewer/BoofViewerModal';

// Far more people look than post, so the camera and the editor have a download of their own.
const viewing = lazyDoor(() => import('./viewer/pieces'));
const creating = lazyDoor(() => import('./creator/BoofCreatorModal'));

const Viewer = viewing.piece('BoofViewerModal', CoverComing);
const Thread = viewing.piece('BoofReplyThreadSheet');

export const BoofViewerModal = (props: BoofViewerModalProps) => props.group && <Viewer {...props} />;
export const BoofReplyThreadSheet = (props: BoofReplyThreadSheetProps) =>
  props.target && <Thread {...props} />;
export const BoofCreatorModal = creating.piece('BoofCreatorModal', CoverComing);
