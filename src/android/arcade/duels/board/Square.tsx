/*
 * Draws one square of a chess board as a tap target, with its marks stacked in the order of the
 * children: threat, coordinates, piece, rune, ward and target. It knows nothing of the rules:
 * props say what to show, and a tap hands back only the number of the square. `square` gives the
 * name and the colour, while `place` decides where coordinates go, so these stay on the left and
 * bottom edges when the board is turned.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { clearField } from '@/design/legible';
import type { Pair } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { SmallPrint } from '../../cards/SmallPrint';
import { Lively, useArcadeCopy, useMotion } from '../../ui';
import type { WizardSpell } from '../duelState';
import { type ChessPiece, isDark, nameOfSquare } from './chessSquares';
import { Piece } from './Piece';
import { SPELL_LOOKS } from './Spells';

const DARK = '#7D8796';
const LIGHT = '#D9D5CB';

export const SPOKEN: Record<ChessPiece, Pair> = {
  wp: ['White pawn', 'جندي أبيض'],
  wn: ['White knight', 'حصان أبيض'],
  wb: ['White bishop', 'فيل أبيض'],
  wr: ['White rook', 'قلعة بيضاء'],
  wq: ['White queen', 'وزير أبيض'],
  wk: ['White king', 'ملك أبيض'],
  bp: ['Black pawn', 'جندي أسود'],
  bn: ['Black knight', 'حصان أسود'],
  bb: ['Black bishop', 'فيل أسود'],
  br: ['Black rook', 'قلعة سوداء'],
  bq: ['Black queen', 'وزير أسود'],
  bk: ['Black king', 'ملك أسود'],
};

interface SquareProps {
  square: number;
  /** Where it is drawn, row by row from the top left. */
  place: number;
  size: number;
  piece: ChessPiece | null;
  /** The piece to move, or the first of two to swap. */
  chosen: boolean;
  /** What the choice so far can do here. */
  target: WizardSpell | 'move' | null;
  /** The last turn changed it. */
  changed: boolean;
  threatened: boolean;
  rune: boolean;
  warded: boolean;
  onTap(square: number): void;
}

/**
 * `memo` skips a square whose props are all identical, so `onTap` has to keep its identity between
 * renders; a new function each time would redraw the whole board.
 */
export const Square = memo(function Square(props: SquareProps) {
  const { square, place, size, piece, chosen, target, changed, threatened, rune, warded, onTap } = props;
  const { token } = useZuiTheme();
  const { copy, pick } = useArcadeCopy();
  const { pop } = useMotion();
  const name = nameOfSquare(square);
  // The coordinates take the colour of the opposite kind of square to stay readable. For example
  // a8 is 0, even and light, while a1 is 56 + 7 = 63, odd and dark.
  const [ground, ink] = isDark(square) ? [DARK, LIGHT] : [LIGHT, DARK];
  // A move is marked by a dot or ring and a spell by a tinted frame, so 'move' must not reach the
  // lookup in `SPELL_LOOKS`.
  const spell = target === 'move' ? null : target;
  // Half the width as radius makes a circle. The mark has no offsets, so the centring of `face`
  // places it: at size 40 the dot for a step is 12 across.
  const round = (across: number) => [
    styles.mark,
    { width: across, height: across, borderRadius: across / 2 },
  ];
  // Entries that do not apply are null or false and are filtered out before joining; if none is
  // left, the hint is undefined instead of an empty text.
  const marks = [
    piece && pick(SPOKEN[piece]),
    rune && copy('Rune', 'رمز'),
    warded && copy('Shielded', 'محمية'),
    target && copy('You can choose it now', 'تقدر تختاره الحين'),
  ];
  // Hidden from screen readers because the label of the square already holds its name.
  const coordinate = (text: string, corner: object) => (
    <SmallPrint>
      <Text aria-hidden allowFontScaling={false} size={9} weight="bold" style={[corner, { color: ink }]}>
        {text}
      </Text>
    </SmallPrint>
  );
  // The accent fill marks a piece chosen to move; the first piece of a swap keeps its ground and
  // gets a frame of 4 instead of 2. The piece is keyed by its kind, so a different piece on the
  // square mounts anew and plays its entrance.
  return (
    <Tap
      role="button"
      label={piece ? `${name} ${piece}` : name}
      hint={marks.filter(Boolean).join(', ') || undefined}
      selected={chosen || undefined}
      onPress={() => onTap(square)}
      style={{ width: size, height: size, backgroundColor: chosen && !spell ? token('accent') : ground }}
    >
      <View style={[styles.face, !chosen && changed && styles.changed]}>
        {threatened && <View style={[round(size * 0.94), styles.threat]} />}
        {place % 8 === 0 && coordinate(name[1], styles.rank)}
        {place >= 56 && coordinate(name[0], styles.file)}
        {piece && (
          <Lively key={piece} entering={pop}>
            <Piece piece={piece} size={size} />
          </Lively>
        )}
        {rune && (
          <View style={styles.rune}>
            <Icon name="sparkles" size={size * 0.3} color={clearField(ground, SPELL_LOOKS.apparate.tint)} />
          </View>
        )}
        {warded && <View style={[round(size - 3), styles.ward]} />}
        {spell && (
          <View
            testID="target"
            style={[styles.frame, { borderColor: SPELL_LOOKS[spell].tint, borderWidth: chosen ? 4 : 2 }]}
          />
        )}
        {target === 'move' && (
          <View
            testID="target"
            style={piece ? [round(size * 0.92), styles.prey] : [round(size * 0.3), styles.step]}
          />
        )}
      </View>
    </Tap>
  );
});

/**
 * `face` lets touches through, so the marks on top never keep a tap from the button.
 */
const styles = StyleSheet.create({
  face: { flex: 1, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  changed: { backgroundColor: 'rgba(255,208,64,0.42)' },
  mark: { position: 'absolute' },
  threat: { backgroundColor: 'rgba(229,72,77,0.85)' },
  rank: { position: 'absolute', top: 0, left: 2 },
  file: { position: 'absolute', bottom: 0, right: 2 },
  rune: { position: 'absolute', top: 1, right: 1 },
  ward: { borderWidth: 2.5, borderColor: SPELL_LOOKS.protego.tint },
  frame: { position: 'absolute', top: 1, right: 1, bottom: 1, left: 1 },
  step: { backgroundColor: 'rgba(0,0,0,0.35)' },
  prey: { borderWidth: 3, borderColor: 'rgba(0,0,0,0.45)' },
});
