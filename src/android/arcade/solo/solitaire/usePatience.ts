/*
 * Holds a running Solitaire game in React state and offers the player's actions on it. Each action
 * that changes the game passes a step from the rules to play, which applies it to the newest state
 * and starts a fresh sitting with the moved cards noted. Selections and hints are marks on the
 * sitting and vanish with the next change. Automatic finishing repeats such a step on a timer
 * until the game is won.
 */
import { useContext, useState } from 'react';
import { Laid, type SoloGameProps, useGivingWay, usePart, useSeconds, useWait } from '../host';
import { idOf, movedCards } from './layout';
import {
  autoStep,
  type CardSource,
  type CardTarget,
  cardsAt,
  deal,
  drawStock,
  hint,
  move,
  type SolitaireState,
  undo,
} from './rules';

const AUTO_STEP_MS = 85;

interface Sitting {
  game: SolitaireState;
  selection: CardSource | null;
  /** Without a target it says to turn the stock. */
  hint: { source: CardSource; target: CardTarget | null } | null;
  /** The cards that moved last, by their ids. */
  lifted: ReadonlySet<number>;
}

const sitDown = (game: SolitaireState, lifted = new Set<number>()): Sitting => ({
  game,
  selection: null,
  hint: null,
  lifted,
});

export type Patience = ReturnType<typeof usePatience>;

/** A game of Solitaire with its clock, and all that the player can do in it. */
export function usePatience({ difficulty, onRestart }: SoloGameProps) {
  // Hard turns three cards at once, the other levels one.
  const [sitting, setSitting] = usePart('sitting', () => sitDown(deal(difficulty === 'hard' ? 3 : 1)));
  const [autoFinishing, setAutoFinishing] = useState(false);
  const { game } = sitting;
  // The clock waits for the first move and stops at the win.
  const seconds = useSeconds(!game.won && game.moves > 0);
  const mayGiveWay = useGivingWay(useContext(Laid));

  const mark = (marks: Partial<Sitting>) => setSitting((was) => ({ ...was, ...marks }));
  const play = (step: (game: SolitaireState) => SolitaireState) =>
    setSitting((was) => {
      const next = step(was.game);
      // The rules answer the same object for a step that does not apply. Keeping the old sitting
      // then saves the selection and the hint.
      return next === was.game ? was : sitDown(next, movedCards(was.game, next));
    });
  const moveCards = (source: CardSource, target: CardTarget) =>
    play((now) => move(now, source, target, difficulty, seconds));

  useWait(
    () => play((now) => autoStep(now, difficulty, seconds)),
    autoFinishing && !game.won ? AUTO_STEP_MS : null,
    game,
  );

  return {
    ...sitting,
    seconds,
    autoFinishing,
    /** The cards answer no finger. */
    locked: game.won || autoFinishing,
    select: (selection: CardSource | null) => mark({ selection }),
    move: moveCards,
    /** Cards that find no place glide back over the others. */
    drop(source: CardSource, target: CardTarget | null) {
      // The mark comes first: a move that succeeds replaces it with the cards that really moved,
      // and one that fails leaves it for the way back.
      mark({ lifted: new Set(cardsAt(game, source).map(idOf)) });
      if (target) moveCards(source, target);
    },
    turnStock: () => play(drawStock),
    undo: () => play(undo),
    // This advice to turn the stock is also given when no card is left there.
    showHint: () => mark({ hint: hint(game) ?? { source: { from: 'waste' }, target: null } }),
    autoFinish: () => setAutoFinishing(true),
    async dealOtherDraw() {
      // A refusal must leave the running game untouched, so nothing is reset before the answer.
      if (!(await mayGiveWay())) return;
      onRestart();
      setAutoFinishing(false);
      // The new deal takes the other draw whatever the difficulty says.
      setSitting(sitDown(deal(game.draw === 1 ? 3 : 1)));
    },
  };
}
