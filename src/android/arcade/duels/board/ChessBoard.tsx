/*
 * Draws a chess position as 64 squares and turns taps into moves. The pieces are read from the
 * state's FEN and kept beside those of the position before, which shows what has changed and what
 * was taken, both on the squares and in the spoken list. A tap goes through afterTap, which
 * returns the next choice and perhaps a move, and only a move leaves the board through play. In
 * wizard chess the spell buttons share that same choice, and the log is read aloud in place of the
 * pieces.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';
import { Text } from '@/design/Text';
import type { BoardProps } from '../../table/room';
import { Heard, type Things, useArcadeCopy } from '../../ui';
import type { DuelState } from '../duelState';
import {
  afterTap,
  fenBefore,
  NO_CHOICE,
  nameOfSquare,
  piecesOf,
  squaresFor,
  targetsOf,
  threatenedKing,
} from './chessSquares';
import { Spells } from './Spells';
import { SPOKEN, Square } from './Square';

/**
 * The pieces of this position and of the one seen before it, or at first of the one before the last move. A choice lasts
 * as long as its position.
 */
function usePosition(state: DuelState) {
  const { fen } = state;
  const [choice, choose] = useState(NO_CHOICE);
  const [seen, setSeen] = useState(() => ({
    fen,
    pieces: piecesOf(fen),
    before: piecesOf(fenBefore(state)),
  }));
  // Setting state while rendering makes React run the component again at once, before anything is
  // shown, so the new position never appears with the old choice. The test on fen stops the loop.
  // The old pieces become before, which is why a new table object with the same fen changes
  // nothing.
  if (seen.fen !== fen) {
    setSeen({ fen, pieces: piecesOf(fen), before: seen.pieces });
    choose(NO_CHOICE);
  }
  return { ...seen, choice, choose };
}

/** The pieces in words, those that have just taken another one with their prey. */
function usePiecesInWords({ pieces, before }: Pick<ReturnType<typeof usePosition>, 'pieces' | 'before'>) {
  const { copy, line, pick } = useArcadeCopy();
  const things: Things = {};
  const latest: string[] = [];
  for (const [square, piece] of pieces.entries()) {
    if (!piece) continue;
    const prey = before[square];
    const key = `${square} ${piece}`;
    // A piece counts as newly arrived when the square held something else or nothing before.
    // Squares that were merely left are not announced.
    if (prey !== piece) latest.push(key);
    const place = line('{piece} {square}', { piece: pick(SPOKEN[piece]), square: nameOfSquare(square) });
    things[key] =
      prey && prey !== piece
        ? copy('{place}, taking {prey}', '{place}، بدل {prey}', { place, prey: pick(SPOKEN[prey]) })
        : place;
  }
  return { things, latest };
}

/** Chess, and wizard chess with its spells. */
export function ChessBoard({ table, width, enabled, play }: BoardProps<DuelState>) {
  const { state } = table;
  const { magic } = state;
  const { copy, pick } = useArcadeCopy();
  const { pieces, before, choice, choose } = usePosition(state);
  const { things, latest } = usePiecesInWords({ pieces, before });
  // Rounded down so that eight squares fit in a row without wrapping: a width of 375 gives squares
  // of 46 and a board of 368.
  const size = Math.floor(width / 8);
  const targets = enabled ? targetsOf(state, choice) : [];
  // This is a piece, not a square: the square that holds the same piece is the one marked as
  // threatened.
  const king = threatenedKing(state);
  // The turn count in the key makes a check on a later turn a new entry, not the same one still
  // standing.
  if (king) things[`check ${state.turnCount}`] = copy('Check', 'كش');

  const onTap = useLatest((square: number) => {
    if (!enabled) return;
    // The choice is stored on every tap, but many taps only select a piece or drop it and bring no
    // move. Once a move changes the position, usePosition clears the choice as well.
    const next = afterTap(state, choice, square);
    choose(next.choice);
    if (next.move) play(next.move);
  });

  return (
    <View style={styles.column}>
      {magic && (
        <View style={styles.log}>
          <Text
            aria-live="polite"
            numberOfLines={2}
            size={12}
            weight="bold"
            tone="quiet"
            style={styles.centered}
          >
            {magic.told ? pick(magic.told) : magic.log}
          </Text>
        </View>
      )}
      <View style={[styles.board, { width: size * 8 }]}>
        {/* The log of wizard chess is heard by itself. */}
        {!magic && <Heard things={things} latest={latest} />}
        {squaresFor(table).map((square, place) => (
          <Square
            key={square}
            square={square}
            place={place}
            size={size}
            piece={pieces[square]}
            chosen={square === choice.square}
            target={targets.includes(square) ? (choice.spell ?? 'move') : null}
            changed={pieces[square] !== before[square]}
            threatened={king !== null && pieces[square] === king}
            rune={magic?.runes.includes(square) ?? false}
            warded={magic?.ward?.square === square}
            onTap={onTap}
          />
        ))}
      </View>
      {magic && (
        <Spells
          magic={magic}
          seat={table.mySeat ?? 0}
          enabled={enabled}
          chosen={choice.spell}
          choose={(spell) => choose({ spell, square: null })}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 10 },
  // As high as its two lines, so that a long one does not move the board.
  log: { minHeight: 34, justifyContent: 'center' },
  centered: { textAlign: 'center' },
  board: { flexDirection: 'row', flexWrap: 'wrap', alignSelf: 'center', borderRadius: 6, overflow: 'hidden' },
});
