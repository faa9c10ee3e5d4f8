import { TextInputWrapper } from 'expo-paste-input';
import type { ViewProps } from 'react-native';
import { picturesPasted } from '../zembNative/chatEvents';

const picture = (uri: string) => ({ uri, mime: `image/${/\.(gif|png|webp)$/.exec(uri)?.[1] ?? 'jpeg'}` });

/** Around a text field: pictures pasted into it arrive as the event "dmRichMedia". */
export const PasteArea = (props: Pick<ViewProps, 'style' | 'children'>) => (
  <TextInputWrapper
    {...props}
    onPaste={(pasted) => pasted.type === 'images' && picturesPasted(pasted.uris.map(picture))}
  />
);
