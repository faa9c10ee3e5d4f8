/*
 * Opens the composer from the address, but draws nothing while usePageBelow gives a falsy value.
 * An empty continues counts as none.
 */
import { useLocalSearchParams } from 'expo-router';
import { ComposerScreen } from '@/composer/screen/ComposerScreen';
import { usePageBelow } from '@/core/shell/pageBelow';

export default function ComposerRoute() {
  const { kind, continues } = useLocalSearchParams<{ kind?: string; continues?: string }>();
  return usePageBelow() && <ComposerScreen kind={kind} continues={continues || undefined} />;
}
