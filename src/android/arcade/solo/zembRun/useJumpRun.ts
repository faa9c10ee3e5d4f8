/*
 * Steps a platform game once per frame and spreads each result. The newest state lives in a ref,
 * from which the next step and the start button work, while a copy in React state is what gets
 * drawn. Every change passes through one commit, which also reports a changed score; a step's
 * events become sounds and calls to the host only after that. The music follows the drawn state.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { useLatest } from '@/core/latest';
import { useFrames, useWhileShown } from '@/core/time/whileShown';
import { useSettings } from '../../ui';
import type { SoloGameProps } from '../host';
import { advanceJumpRunStage, startJumpRun, tickJumpRun, togglePauseJumpRun } from './jumpRun';
import type { JumpRunLook } from './lookStore';
import { inputOf, type PadState } from './pad';
import { retryStage } from './retry';
import { playJumpRunSfx, stopJumpRunBgm, syncJumpRunBgm } from './soundStore';
import type { JumpRunState } from './state';

const LONGEST_STEP = 1 / 30;

/** Runs the platformer frame by frame, plays its sounds and keeps the host told. */
export function useJumpRun(host: SoloGameProps, pad: PadState, look: JumpRunLook) {
  const { difficulty, startLevel } = host;
  const [frame, setFrame] = useState(() => ({ state: startJumpRun(difficulty, startLevel), time: 0 }));
  /** Ahead of what is drawn, when frames come faster than React. */
  const newest = useRef(frame.state);
  // The state from which a retry after game over starts. Only a new stage or a new run replaces
  // it, so repeated retries go back to the same point.
  const stageBegan = useRef(frame.state);
  const onScore = useLatest(host.onScore);
  useEffect(() => onScore(0), [onScore]);

  function commit(state: JumpRunState) {
    // This must come before the ref is overwritten, or the two scores would always be equal and
    // the host would hear nothing.
    if (state.score !== newest.current.score) onScore(state.score);
    newest.current = state;
    setFrame({ state, time: Date.now() / 1000 });
  }

  function begin(state: JumpRunState) {
    stageBegan.current = state;
    commit(state);
  }

  useFrames(
    (seconds) => {
      const next = tickJumpRun(newest.current, inputOf(pad), seconds, difficulty);
      // First, for the flag's bonus belongs to the score that a victory posts.
      commit(next);
      for (const event of next.events) {
        playJumpRunSfx(event, next.stompCombo, look.sound);
        if (event === 'stageClear' || event === 'victory') host.onClear(next.level, next.lastStageStars);
        if (event === 'victory') host.onWin();
      }
    },
    true,
    LONGEST_STEP,
  );

  const newRun = useLatest(() => {
    // A new run begins at level 1, even if the host had started this one further on.
    host.onRestart();
    begin(startJumpRun(difficulty, 1));
  });
  const pressStart = useLatest(() => {
    const state = newest.current;
    // The phase decides what the one button means. A retry is committed without `begin`, which
    // leaves the remembered start of the stage as it was.
    if (state.phase === 'victory') newRun();
    else if (state.phase === 'stageClear') begin(advanceJumpRunStage(state, difficulty));
    else if (state.phase === 'gameOver') commit(retryStage(stageBegan.current, difficulty));
    else commit(togglePauseJumpRun(state));
  });

  // Whoever comes back gets the time to find the buttons.
  const pause = useLatest(() => newest.current.phase === 'playing' && pressStart());
  // The pause is handed back as the clean-up, so it runs when the game stops being shown. It acts
  // only while playing, for in another phase the button would resume, retry or move on.
  useWhileShown(useCallback(() => pause, [pause]));

  useMusic(frame.state, look.music);
  return { ...frame, pressStart, newRun };
}

function useMusic({ phase, player, theme }: JumpRunState, wanted: boolean) {
  const on = useSettings().sounds && wanted;
  // Frames change the state all the time but this value seldom, so the effect below is not renewed
  // with every frame. Outside play there is no track, and invincibility outranks the theme.
  const track = phase !== 'playing' ? null : player.invincibleTimer > 0 ? 'star' : theme;
  useWhileShown(
    useCallback(() => {
      syncJumpRunBgm(track, on);
      return stopJumpRunBgm;
    }, [track, on]),
  );
}
