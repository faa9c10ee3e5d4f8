import { useCallback, useRef } from 'react';
import { usePart } from './useLaidGame';

type Step<State> = (held: State) => State;

/**
 * The state of a game and the way to play it. Steps draw chance and read the clock, so each runs exactly once, when it
 * is played; React may run a state's updater twice.
 */
export function useGame<State>(start: () => State): [game: State, play: (step: Step<State>) => void] {
  const [game, setGame] = usePart('game', start);
  const newest = useRef(game);
  const play = useCallback(
    (step: Step<State>) => {
      newest.current = step(newest.current);
      setGame(newest.current);
    },
    [setGame],
  );
  return [game, play];
}
