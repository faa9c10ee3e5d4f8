/*
 * Opens a solo game named in the address, or returns to the arcade when isSoloGame does not accept
 * the name.
 */
import { useLocalSearchParams } from 'expo-router';
import { isSoloGame } from '@/android/arcade/catalogue';
import { SoloScreen } from '@/android/arcade/solo/host/SoloScreen';
import { EntryRedirect } from '@/core/shell/EntryRedirect';

export default function Solo() {
  const { game, difficulty } = useLocalSearchParams<{ game: string; difficulty?: string }>();
  if (!isSoloGame(game)) return <EntryRedirect to="/arcade" />;
  // Address parameters can hold anything: a missing difficulty or one like "extreme" becomes
  // 'normal'.
  return (
    <SoloScreen
      game={game}
      difficulty={difficulty === 'easy' || difficulty === 'hard' ? difficulty : 'normal'}
    />
  );
}
