import { TextInputWrapper } from 'expo-paste-input';
import { NativeModules, type ViewProps } from 'react-native';
import { files } from '../storage/files';
import { picturesPasted } from '../zembNative/chatEvents';

const picture = (uri: string) => ({ uri, mime: `image/${/\.(gif|png|webp)$/.exec(uri)?.[1] ?? 'jpeg'}` });

async function hearPaste(uris: string[]): Promise<void> {
  for (const uri of uris) {
    // The library forgets which side of a photo is up. What was copied still knows.
    const copied = await NativeModules.ZembDevice.copiedPhoto(uri);
    if (copied) await files.copy(copied, uri).catch(() => {});
  }
  picturesPasted(uris.map(picture));
}

/** Around a text field: pictures pasted into it arrive as the event "dmRichMedia". */
export const PasteArea = (props: Pick<ViewProps, 'style' | 'children'>) => (
  <TextInputWrapper
    {...props}
    onPaste={(pasted) => {
      if (pasted.type === 'images') void hearPaste(pasted.uris);
    }}
  />
);
