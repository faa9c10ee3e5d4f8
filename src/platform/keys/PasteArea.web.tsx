import type { ClipboardEvent } from 'react';
import { View, type ViewProps } from 'react-native';
import { addressOf } from '../storage/blobs.web';
import { picturesPasted } from '../zembNative/chatEvents';

function hearPaste({ clipboardData }: ClipboardEvent) {
  const pictures = [...clipboardData.files].filter(({ type }) => type.startsWith('image/'));
  picturesPasted(pictures.map((file) => ({ uri: addressOf(file), mime: file.type })));
}

export const PasteArea = (props: Pick<ViewProps, 'style' | 'children'>) => (
  <div style={{ display: 'contents' }} onPaste={hearPaste}>
    <View {...props} />
  </div>
);
