import { useContext, useEffect, useRef } from 'react';
import { useLatest } from '@/core/latest';
import { useReloadQuestion } from '@/platform/system/reloadQuestion';
import { useCueOn } from '../../ui';
import type { SoloGameProps } from './game';
import { Laid } from './useLaidGame';

export interface Standing {
  score: number;
  won?: boolean;
  /** Plays the cue of a lost game. */
  lost?: boolean;
}

/** Keeps the host told. The score goes first: the host posts a win at once, and its bonus belongs to it. */
export function useReports(host: SoloGameProps, { score, won, lost }: Standing): void {
  const onScore = useLatest(host.onScore);
  const onWin = useLatest(host.onWin);
  useEffect(() => onScore(score), [score, onScore]);
  useEffect(() => {
    if (won) onWin();
  }, [won, onWin]);
  useCueOn(lost, 'gameOver');
  const laid = useContext(Laid);
  const over = Boolean(won || lost);
  useEffect(() => {
    laid.over = over;
  }, [laid, over]);
  // A game may have lost all its points again: in Solitaire each turn through the stock costs some.
  useReloadQuestion(!over && Math.max(score, laid.run.reached) > 0);
}

/** For a game whose level rises by itself: reports the level that was left. Call it after `useReports`. */
export function useCleared(level: number, onClear: (level: number) => void): void {
  const remembered = useRef(level);
  useEffect(() => {
    if (level > remembered.current) onClear(remembered.current);
    remembered.current = level;
  }, [level, onClear]);
}

/** For a game that notes each cleared level with its stars: reports every new note once. Call it after `useReports`. */
export function useStars(host: SoloGameProps, cleared: { level: number; stars: number } | undefined): void {
  const onClear = useLatest(host.onClear);
  const told = useRef(cleared);
  useEffect(() => {
    if (cleared && cleared !== told.current) onClear(cleared.level, cleared.stars);
    told.current = cleared;
  }, [cleared, onClear]);
}
