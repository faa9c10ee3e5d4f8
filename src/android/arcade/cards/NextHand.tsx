/*
 * Draws the button for the next hand and leaves the press to its caller.
 */
import { Slanted, useArcadeCopy } from '../ui';

export function NextHand(props: { disabled: boolean; onPress(): void }) {
  const { copy } = useArcadeCopy();
  return <Slanted label={copy('Next hand', 'الجولة الجاية')} icon="play" {...props} />;
}
