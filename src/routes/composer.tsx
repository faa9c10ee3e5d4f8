import { useLocalSearchParams } from 'expo-router';
import { ComposerScreen } from '@/composer/screen/ComposerScreen';

export default function ComposerRoute() {
  const { kind, continues } = useLocalSearchParams<{ kind?: string; continues?: string }>();
  return <ComposerScreen kind={kind} continues={continues || undefined} />;
}
