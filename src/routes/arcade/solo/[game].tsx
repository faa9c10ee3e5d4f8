import { Redirect, useLocalSearchParams } from 'expo-router';
import { isSoloGame } from '@/android/arcade/catalogue';
import { SoloScreen } from '@/android/arcade/solo/host/SoloScreen';

export default function Solo() {
  const { game, difficulty } = useLocalSearchParams<{ game: string; difficulty?: string }>();
  if (!isSoloGame(game)) return <Redirect href="/arcade" />;
  return (
    <SoloScreen
      game={game}
      difficulty={difficulty === 'easy' || difficulty === 'hard' ? difficulty : 'normal'}
    />
  );
}
