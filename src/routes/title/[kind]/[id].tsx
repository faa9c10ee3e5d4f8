/*
 * Shows one title. Its key joins kind and id, since the same id may occur under two kinds.
 */
import { useLocalSearchParams } from 'expo-router';
import { TitleScreen } from '@/watching/title/TitleScreen';

export default function TitleRoute() {
  const { kind, id } = useLocalSearchParams<{ kind: string; id: string }>();
  return <TitleScreen key={`${kind}/${id}`} kind={kind} id={id} />;
}
