import { SvgXml } from 'react-native-svg';

/** A square drawing given as the text of an SVG document. */
export const Drawing = ({ xml, size }: { xml: string; size: number }) => (
  <SvgXml xml={xml} width={size} height={size} />
);
