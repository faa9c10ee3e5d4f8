import { type ReactNode, useContext, useMemo } from 'react';
import { TextSettingsContext } from './textSettings';

/** For a place that can neither grow nor wrap: its texts follow the reader's size only up to the scale `most`. */
export function TextScaleLimit({ most, children }: { most: number; children: ReactNode }) {
  const settings = useContext(TextSettingsContext);
  const limited = useMemo(
    () => ({ ...settings, textScale: Math.min(settings.textScale, most) }),
    [settings, most],
  );
  return <TextSettingsContext value={limited}>{children}</TextSettingsContext>;
}
