/*
 * Puts together a player's view of a dominoes round: scores, chain, round result, hand and the
 * draw and pass buttons. What may be done is read from the state, chiefly `myLegalPlays`, and each
 * move leaves through `play`; the board changes no game state itself. Its own memory is the
 * selected tile, which joins hand and chain: a tile that fits several ends lights their badges,
 * and a tap on one of them lays it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { HandStrip } from '../../cards/HandStrip';
import { type BoardProps, isOutOfMatch, seatName } from '../../table/room';
import { Heard, Lively, Slanted, useArcadeCopy, useMotion } from '../../ui';
import type { DominoEnd } from '../chain';
import type { DominoesView } from '../view';
import { Chain } from './Chain';
import { DominoFace } from './DominoFace';
import { Scores } from './Scores';

type Props = BoardProps<DominoesView>;

export function DominoesBoard({ table, width, enabled, play }: Props) {
  const { copy } = useArcadeCopy();
  const { deal, slide } = useMotion();
  /** The tile that fits several ends and waits for one to be chosen. */
  const [selected, setSelected] = useState<string | null>(null);
  const { state } = table;

  // One entry for each end that the tile fits. While the board is not enabled the list is empty,
  // which disables the hand and puts out the badges together.
  const endsOf = (tileId: string | null) =>
    enabled ? state.myLegalPlays.filter((legal) => legal.tileId === tileId).map(({ end }) => end) : [];

  // Reached from the hand when one end fits, and from a badge when the player had to choose. The
  // selection is dropped first, so the badges go dark without waiting for the new state.
  function lay(tileId: string | null, end: DominoEnd) {
    setSelected(null);
    play({ action: 'play_tile', tileId, end });
  }

  const { lastPlay } = state;
  // A tile id such as `3-5` becomes `3 5`, after the name of whoever laid it.
  const laid = lastPlay && {
    [lastPlay.at]: `${seatName(table, lastPlay.seat)}: ${lastPlay.tileId.replace('-', ' ')}`,
  };

  return (
    <View style={[styles.board, { width }]}>
      <Heard things={laid ?? {}} />
      <Scores table={table} />
      <Chain state={state} width={width} litEnds={endsOf(selected)} onEnd={(end) => lay(selected, end)} />
      <RoundEnd table={table} play={play} />
      {state.myHand.length > 0 && (
        <HandStrip
          ids={state.myHand.map(({ id }) => id)}
          playable={enabled ? state.myLegalPlays.map(({ tileId }) => tileId) : []}
          style={styles.hand}
        >
          {state.myHand.map(({ id, a, b }) => {
            // The number of ends decides the tap: none disables the tile, one lays it at once, and
            // with two the tile is selected until a badge is tapped. A second tap on a selected
            // tile lets it go.
            const ends = endsOf(id);
            // The chosen tile stands 8 higher because it alone goes without the `lowered` margin.
            const chosen = id === selected;
            return (
              <Lively key={id} entering={deal} layout={slide} style={!chosen && styles.lowered}>
                <Tap
                  role="button"
                  label={`${a} ${b}`}
                  disabled={ends.length === 0}
                  selected={chosen}
                  onPress={() => (ends.length === 1 ? lay(id, ends[0]) : setSelected(chosen ? null : id))}
                  style={enabled && ends.length === 0 && styles.unplayable}
                >
                  <DominoFace first={a} second={b} vertical unit={34} marked={chosen} />
                </Tap>
              </Lively>
            );
          })}
        </HandStrip>
      )}
      {table.status === 'playing' && table.mySeat !== null && (
        <View style={styles.buttons}>
          {enabled && state.canDraw && (
            <Slanted label={copy('Draw', 'اسحب')} icon="add" onPress={() => play({ action: 'draw_tile' })} />
          )}
          {enabled && state.canPass && (
            <Slanted
              label={copy('Pass', 'باس')}
              icon="play-skip-forward"
              onPress={() => play({ action: 'pass' })}
            />
          )}
        </View>
      )}
    </View>
  );
}

function RoundEnd({ table, play }: Pick<Props, 'table' | 'play'>) {
  const { copy } = useArcadeCopy();
  const { phase, roundResult } = table.state;
  // Both are needed: a result without the `round_end` phase shows nothing, nor does the phase
  // without a result.
  if (phase !== 'round_end' || !roundResult) return null;
  // A `winnerSeat` of null means a blocked round that ended in a tie. It is compared with null
  // because a plain truth test would take seat 0 for a tie.
  const { winnerSeat, points } = roundResult;
  // A fragment adds no view of its own, so the text and the button are spaced by the board's
  // `gap`. The button stays in sight but disabled for somebody without a seat or out of the match.
  return (
    <>
      <Text aria-live="polite" size={15} weight="bold" tone="fg" style={styles.centered}>
        {winnerSeat === null
          ? copy('Blocked and tied: no points.', 'انسدّت وتعادلوا: بدون نقاط.')
          : copy('{name} took {points}', '{name} أخذ {points}', {
              name: seatName(table, winnerSeat),
              points,
            })}
      </Text>
      <Slanted
        label={copy('Next round', 'الجولة الجاية')}
        icon="play"
        disabled={table.mySeat === null || isOutOfMatch(table)}
        onPress={() => play({ action: 'next_round' })}
      />
    </>
  );
}

const styles = StyleSheet.create({
  board: { alignSelf: 'center', gap: 12 },
  centered: { textAlign: 'center' },
  hand: { height: 76, gap: 6, alignItems: 'flex-start' },
  // Their place is kept, so that the tiles stay where they are.
  buttons: { minHeight: 48, gap: 12 },
  lowered: { marginTop: 8 },
  unplayable: { opacity: 0.38 },
});
