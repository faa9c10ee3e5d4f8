import { useMemo } from 'react';

const FILLING = '<svg style="display:block;width:100%;height:100%"';

/** Part of the page: as a picture, each drawing in each colour would cost the browser a document of its own. */
export function Drawing({ xml, ink, size }: { xml: string; ink: string; size: number }) {
  const markup = useMemo(
    () => ({ __html: xml.replace('<svg', FILLING).replaceAll('INK', 'currentColor') }),
    [xml],
  );
  return (
    <div
      aria-hidden
      // biome-ignore lint/security/noDangerouslySetInnerHtml: drawings are constants of the app, and the ink stays outside
      dangerouslySetInnerHTML={markup}
      style={{ width: size, height: size, color: ink, pointerEvents: 'none' }}
    />
  );
}
