import { useEffect, useRef, useState } from 'react';
import { useWindowDimensions, type ViewProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { SoloGame } from '../../catalogue';
import { usePageScroll } from '../../table/screen/usePageScroll';
import { LEVELS } from './campaign';

/** The page's header, and its column's inset below that. */
const HEADER = 62;
/** Below the game. */
const MARGIN = 8;
const SCORE = 115;
const LEVEL_STRIP = 54;
/** A game that would get less with the score above it takes the whole page, and the score is scrolled away. */
const LEAST_HEIGHT = 500;

/**
 * Sees to it that all of a game shows between the phone's edges: it tells the game how high it may be, and moves a page
 * that is too low for score and game as far as the game's top. From a game's first touch on the page stays put.
 */
export function useBoardInSight(game: SoloGame, gameKey: number) {
  const { page, column, show } = usePageScroll();
  const touched = useRef<number>(null);
  const { top, bottom } = useSafeAreaInsets();
  const room = useWindowDimensions().height - top - bottom - HEADER;
  const belowScore = room - MARGIN - SCORE - (LEVELS[game] ? LEVEL_STRIP : 0);
  const height = belowScore < LEAST_HEIGHT ? room - MARGIN : belowScore;

  /** Where the game begins, if its end would lie below the page. */
  const [start, setStart] = useState<number | null>(null);
  // The end of the game before may have moved the page as well.
  useEffect(() => {
    if (touched.current !== gameKey) page.current?.scrollTo({ y: start ?? 0, animated: false });
  }, [start, page, gameKey]);

  const board: ViewProps = {
    onLayout({ nativeEvent: { layout } }) {
      setStart(layout.y + layout.height > room ? layout.y : null);
    },
    onStartShouldSetResponderCapture() {
      touched.current = gameKey;
      return false;
    },
  };
  // Long enough to be scrolled so far, or half of what stands above the game would show.
  const around = start !== null && { minHeight: start + room };
  return { page, column, show, height, fits: start === null, board, around };
}
