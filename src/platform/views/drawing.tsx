import { SvgXml } from 'react-native-svg';

/** A square drawing given as the text of an SVG document of our own, with "INK" wherever its colour goes. */
export const Drawing = ({ xml, ink, size }: { xml: string; ink: string; size: number }) => (
  <SvgXml xml={xml.replaceAll('INK', ink)} width={size} height={size} />
);
