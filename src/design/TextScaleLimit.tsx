import { type ReactNode, useContext, useMemo } from 'react';
import { TextSettingsContext } from './textSettings';

/** For a place that can neither grow nor wrap: its texts follow the reader's size only up to the scale `most`. */
export function TextScaleLimit({ most, children }: { most: number; children: ReactNode }) {
  const settings = useContext(TextSettingsContext);
  const limited = useMemo(() => {
    const textScale = Math.min(settings.textScale, most);
    return { ...settings, textScale, mostGrowth: Math.max(1, most / textScale) };
  }, [settings, most]);
  return <TextSettingsContext value={limited}>{children}</TextSettingsContext>;
}
