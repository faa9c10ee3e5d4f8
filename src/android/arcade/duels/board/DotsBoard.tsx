/*
 * Draws the grid of dots and boxes and lets a player claim a free line. All positions come from
 * one measure, the step from a dot to the next, which the board uses for boxes and dots and each
 * line works out again from its index. The owners of lines and boxes also feed the spoken list,
 * and successive states feed the chain behind the combo banner. A tap on an open line only sends
 * claim_edge; the line changes colour once the new state comes back through the table.
 */
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';
import { setApart } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Path, Svg } from '@/platform/views/svg';
import type { Seat } from '../../seats';
import { type BoardProps, seatName } from '../../table/room';
import { ComboBanner, Heard, Lively, seatColor, type Things, useArcadeCopy, useMotion } from '../../ui';
import {
  adjacentBoxesForEdge,
  type DotsEdge,
  type DotsState,
  drawnSides,
  edgesOf,
  gridSizeOf,
} from '../dots';
import { chainAfter, chainTitle, noChain } from './boxChain';

const DOT = 14;
/** How far a line's touch area reaches into the boxes beside it. */
const REACH = 12;
/** The same beside its ends, where other lines are as near. */
const REACH_AT_ENDS = REACH / 2;

function useChain(state: DotsState) {
  // Compares the state by identity and updates while rendering, so that each new state object is
  // added to the chain once. React repeats the render before showing it, so the outdated chain
  // returned on that pass is never seen.
  const [seen, setSeen] = useState(() => ({ state, chain: noChain(state) }));
  if (seen.state !== state) setSeen({ state, chain: chainAfter(seen.chain, state) });
  return seen.chain;
}

/** What a line is called. */
function useLineName() {
  const { copy } = useArcadeCopy();
  return ({ kind, index }: DotsEdge) => {
    const n = index + 1;
    return kind === 'h'
      ? copy('Flat line {n}', 'خط أفقي {n}', { n })
      : copy('Upright line {n}', 'خط عمودي {n}', { n });
  };
}

/** The lines that are drawn and the boxes that are taken, and by whom. */
function useThings(table: BoardProps<DotsState>['table']) {
  const { copy } = useArcadeCopy();
  const lineName = useLineName();
  const { state } = table;
  const things: Things = {};
  const add = (key: string, owner: Seat, what: string) => {
    // An owner of -1 means free or not yet taken, and gets no entry.
    if (owner >= 0) things[key] = `${seatName(table, owner)}: ${what}`;
  };
  for (const kind of ['h', 'v'] as const) {
    for (const [index, owner] of edgesOf(state, kind).entries()) {
      // The key, such as h3, must be built just as the board builds the one it passes as latest,
      // or the newest line would not be found among the things.
      add(kind + index, owner, lineName({ kind, index }));
    }
  }
  for (const [box, owner] of state.boxes.entries()) {
    add(`box ${box}`, owner, copy('Box {n}', 'المربع {n}', { n: box + 1 }));
  }
  return things;
}

/** Dots and boxes. */
export function DotsBoard({ table, width, enabled, play }: BoardProps<DotsState>) {
  const { state } = table;
  const { ar, pick } = useArcadeCopy();
  const { token } = useZuiTheme();
  const { pop } = useMotion();
  // The banner shows from two boxes on. It is keyed by the chain's total, so a new total mounts it
  // afresh.
  const chain = useChain(state);
  const claim = useLatest((edge: DotsEdge) => play({ action: 'claim_edge', ...edge }));

  const things = useThings(table);
  const newest = state.lastEdge;

  const boxes = gridSizeOf(state);
  // There is one more dot than boxes in a row, and the rest is shared out. For a width of 320 and
  // 4 boxes, (320 - 70) / 4 is rounded down to 62, the step is 76 and the side 318.
  const cell = Math.floor((width - DOT * (boxes + 1)) / boxes);
  const step = cell + DOT;
  const side = step * boxes + DOT;
  const centres = Array.from({ length: boxes + 1 }, (_, at) => at * step + DOT / 2);
  // A stroke of almost no length with round caps draws as a full circle as wide as the stroke, so
  // one path holds all the dots.
  const dots = centres.flatMap((y) => centres.map((x) => `M${x} ${y}h0.01`)).join('');

  return (
    <View style={styles.column}>
      <View style={styles.scores}>
        {state.activeSeats.map((seat) => (
          <View key={seat} style={styles.score}>
            <View style={[styles.seatDot, { backgroundColor: seatColor(seat) }]} />
            <Text size={13} weight="bold" tone="quiet" style={{ writingDirection: ar ? 'rtl' : 'ltr' }}>
              {`${setApart(seatName(table, seat), ar)} `}
              {/* Larger, or "Bot 1" with no boxes would read as "Bot 10". */}
              <Text size={16} weight="bold" tone="fg">
                {String(state.scores[seat] ?? 0)}
              </Text>
            </Text>
          </View>
        ))}
      </View>
      <View style={{ width: side, height: side }}>
        <Heard things={things} latest={newest ? [newest.kind + newest.index] : []} />
        {state.boxes.map((owner, box) => {
          if (owner < 0) return null;
          // Boxes are numbered row by row. With 4 to a row and a step of 76, box 5 is in column 1
          // of row 1, at 90 from the left and 90 from the top.
          const place = { left: (box % boxes) * step + DOT, top: Math.floor(box / boxes) * step + DOT };
          return (
            <Lively key={box} entering={pop} style={[styles.placed, place]}>
              <View style={[styles.box, { width: cell, height: cell, backgroundColor: seatColor(owner) }]} />
            </Lively>
          );
        })}
        {(['h', 'v'] as const).map((kind) =>
          edgesOf(state, kind).map((owner, index) => (
            <Line
              key={kind + index}
              kind={kind}
              index={index}
              boxes={boxes}
              cell={cell}
              owner={owner}
              newest={newest?.kind === kind && newest.index === index}
              open={enabled && owner < 0}
              sides={adjacentBoxesForEdge({ kind, index }, boxes)
                .map((box) => drawnSides(state, box))
                .join(' · ')}
              claim={claim}
            />
          )),
        )}
        <View style={styles.dots}>
          <Svg width={side} height={side}>
            <Path d={dots} stroke={token('fg')} strokeWidth={DOT} strokeLinecap="round" />
          </Svg>
        </View>
      </View>
      {chain.length >= 2 && (
        <ComboBanner key={chain.total} step={chain.length} title={pick(chainTitle(chain.length))} />
      )}
    </View>
  );
}

interface LineProps extends DotsEdge {
  boxes: number;
  cell: number;
  /** -1 while it is free. */
  owner: Seat;
  newest: boolean;
  open: boolean;
  /** How many lines the boxes beside it have. */
  sides: string;
  claim(edge: DotsEdge): void;
}

/**
 * memo compares props one by one, so sides comes as a joined string: an array built on each render
 * would differ every time and redraw all the lines.
 */
const Line = memo(function Line({ kind, index, boxes, cell, owner, newest, open, sides, claim }: LineProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const { pop } = useMotion();
  const flat = kind === 'h';
  const perRow = flat ? boxes : boxes + 1;
  const left = (index % perRow) * (cell + DOT);
  const top = Math.floor(index / perRow) * (cell + DOT);
  // The line's band is as wide as a dot, 14, plus 6 on each side, so 26 in all. Lengthwise it
  // covers only the cell between two dots, which keeps it clear of the lines that continue it.
  const across = DOT + 2 * REACH_AT_ENDS;
  const area = flat
    ? { left: left + DOT, top: top - REACH_AT_ENDS, width: cell, height: across }
    : { left: left - REACH_AT_ENDS, top: top + DOT, width: across, height: cell };
  // Builds both the thin line and the wider glow behind the newest one; width and height swap with
  // the direction.
  const bar = (thick: number, backgroundColor: string) => [
    styles.bar,
    { backgroundColor, borderRadius: thick / 2, width: flat ? cell : thick, height: flat ? thick : cell },
  ];
  const lineName = useLineName();
  // Row and place are counted from 1 for the spoken hint, as the line's number is.
  const where = { row: Math.floor(index / perRow) + 1, place: (index % perRow) + 1, sides };
  return (
    <Tap
      role="button"
      label={lineName({ kind, index })}
      hint={copy(
        'Row {row}, place {place}. Lines around the boxes beside it: {sides}',
        'الصف {row}، المكان {place}. خطوط المربعات اللي جنبه: {sides}',
        where,
      )}
      disabled={!open}
      onPress={() => claim({ kind, index })}
      style={[styles.line, area]}
      pressedStyle={styles.pressed}
    >
      {/* Its middle is touched from further away. */}
      {open && <View collapsable={false} style={flat ? styles.aboveAndBelow : styles.onBothSides} />}
      {newest && <View style={bar(12, `${seatColor(owner)}55`)} />}
      {owner < 0 ? (
        <View style={[bar(6, token('bg3')), { borderWidth: 1, borderColor: token('border') }]} />
      ) : (
        <Lively entering={pop} style={bar(6, seatColor(owner))} />
      )}
    </Tap>
  );
});

/**
 * The two extra touch areas have an inset of 6 - 12 = -6, so they reach 6 beyond the band, while
 * their ends are pulled in by 12, away from the crossing lines. Bars and dots ignore touches
 * because they lie on top of the areas that need them.
 */
const styles = StyleSheet.create({
  column: { alignItems: 'center', gap: 12 },
  scores: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 14 },
  score: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  seatDot: { width: 10, height: 10, borderRadius: 5 },
  placed: { position: 'absolute' },
  box: { borderRadius: 6, opacity: 0.55 },
  line: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  aboveAndBelow: { position: 'absolute', inset: REACH_AT_ENDS - REACH, left: REACH, right: REACH },
  onBothSides: { position: 'absolute', inset: REACH_AT_ENDS - REACH, top: REACH, bottom: REACH },
  pressed: { opacity: 0.5 },
  bar: { position: 'absolute', pointerEvents: 'none' },
  dots: { position: 'absolute', pointerEvents: 'none' },
});
