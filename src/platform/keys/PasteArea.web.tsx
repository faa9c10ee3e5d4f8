import type { ClipboardEvent } from 'react';
import { View, type ViewProps } from 'react-native';
import { addressOf } from '../storage/blobs.web';
import { awaitsPictures, picturesPasted } from '../zembNative/chatEvents';

function take({ files }: DataTransfer) {
  const pictures = [...files].filter(({ type }) => type.startsWith('image/'));
  picturesPasted(pictures.map((file) => ({ uri: addressOf(file), mime: file.type })));
}

function hearPaste({ clipboardData }: ClipboardEvent) {
  // Words of a text program or spreadsheet bring a picture of themselves along.
  const areWords = clipboardData.types.includes('text/html') && clipboardData.getData('text/plain').trim();
  if (!areWords) take(clipboardData);
}

/** Files can be dropped anywhere on a chat, as nobody aims at its field. */
function hearDrag(event: DragEvent) {
  const { type, dataTransfer } = event;
  if (!awaitsPictures() || !dataTransfer?.types.includes('Files')) return;
  event.preventDefault();
  if (type === 'drop') take(dataTransfer);
}
document.addEventListener('dragover', hearDrag);
document.addEventListener('drop', hearDrag);

export const PasteArea = (props: Pick<ViewProps, 'style' | 'children'>) => (
  <div style={{ display: 'contents' }} onPaste={hearPaste}>
    <View {...props} />
  </div>
);
