export { put as writeBlob } from './files.web';
