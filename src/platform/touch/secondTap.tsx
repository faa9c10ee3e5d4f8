import {
  Children,
  createContext,
  isValidElement,
  type ReactNode,
  type RefObject,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import type { TapProps } from './tapTypes';
import { distance, type Touch } from './touches';

// The clock that touches are told by. Only the phone's types do not know it.
declare const performance: { now(): number };

/** Within this time nobody has read what came under the finger meanwhile. */
export const UNREAD_MS = 400;
/** A busy phone hears of a tap only after it has drawn what came later. */
const HEARD_LATE_MS = 5000;
/** What a tap changes by itself is on the screen by then. */
const ANSWERED_MS = 150;
const SAME_PLACE = 24;

interface Subject {
  value?: string;
  moves?: boolean;
  everyTapCounts?: boolean;
  staysPut?: boolean;
  changedAt: number;
  /** Since when the rows in it stand where others did. */
  rowsAt?: Map<string, number>;
  within?: Subject;
}

export const Concerned = createContext<Subject>({ value: '', changedAt: -Infinity });

interface TapSubjectProps {
  value: string;
  /** The value tells only that what stands below has moved: its buttons mean what they did. */
  moves?: boolean;
  /** It changes with each step of what goes on without a rest, such as a game. */
  quick?: boolean;
  /** All below has come by itself, over what somebody may be about to tap. */
  uncalled?: boolean;
  children?: ReactNode;
}

/**
 * Whom or what the taps below concern: the same button of another row, or of the next episode, means another thing. As
 * it changes they rest for a moment, for a finger may be on its way to what stood there.
 */
export function TapSubject({ value, moves, quick, uncalled, children }: TapSubjectProps) {
  const within = useContext(Concerned);
  const [subject] = useState<Subject>({
    value: uncalled ? undefined : value,
    moves,
    changedAt: -Infinity,
    within,
  });
  // Not as it is drawn: until all else is, too, the old one stands on the screen.
  useLayoutEffect(() => {
    if (subject.value === value) return;
    subject.value = value;
    if (!quick) subject.changedAt = performance.now();
  }, [subject, value, quick]);
  return <Concerned value={subject}>{children}</Concerned>;
}

interface EveryTapCountsProps {
  value: boolean;
  children?: ReactNode;
}

/** Around what people tap as fast as they can: the pieces of a game, or what each tap turns to the next. */
export function EveryTapCounts({ value, children }: EveryTapCountsProps) {
  const within = useContext(Concerned);
  const subject = useMemo(
    () => ({ moves: true, everyTapCounts: value, changedAt: -Infinity, within }),
    [value, within],
  );
  return <Concerned value={subject}>{children}</Concerned>;
}

/** Around what stands at the lower edge of a page, or over it: a notice that moves the rest leaves it where it is. */
export function StaysPut({ children }: { children: ReactNode }) {
  const within = useContext(Concerned);
  const subject = useMemo(() => ({ moves: true, staysPut: true, changedAt: -Infinity, within }), [within]);
  return <Concerned value={subject}>{children}</Concerned>;
}

/**
 * What goes around rows, each in a `TapSubject` with its key: one that has just taken the place of another rests, for a
 * finger may be on its way to that. Those that stay where they are go on answering, however much comes and goes below.
 */
export function useRows(keys: readonly string[]): Subject {
  const within = useContext(Concerned);
  const [rows] = useState(() => ({
    moves: true,
    changedAt: -Infinity,
    rowsAt: new Map<string, number>(),
    within,
  }));
  const before = useRef(keys);
  useLayoutEffect(() => {
    for (const [place, key] of keys.slice(0, before.current.length).entries())
      if (before.current[place] !== key) rows.rowsAt.set(key, performance.now());
    before.current = keys;
  });
  return rows;
}

/** Around the rows of a `map` that may come, go or change places by themselves. */
export function Rows({ children }: { children: ReactNode }) {
  const rows = Children.toArray(children).filter(isValidElement);
  return (
    <Concerned value={useRows(rows.map(({ key }) => `${key}`))}>
      {rows.map((row) => (
        <TapSubject key={row.key} value={`${row.key}`}>
          {row}
        </TapSubject>
      ))}
    </Concerned>
  );
}

const isJust = (since: number | undefined, time: number) =>
  since !== undefined && time > since - HEARD_LATE_MS && time < since + UNREAD_MS;

function isUnread(subject: Subject, time: number, staysPut = subject.staysPut): boolean {
  const { value = '', moves, changedAt, within } = subject;
  if (isJust(changedAt, time) && !(moves && staysPut)) return true;
  return !!within && (isJust(within.rowsAt?.get(value), time) || isUnread(within, time, staysPut));
}

/** What says that every tap on something counts, if anything does. */
function countingAround(subject: Subject): Subject | undefined {
  if (subject.everyTapCounts === undefined) return subject.within && countingAround(subject.within);
  return subject.everyTapCounts ? subject : undefined;
}

const concern = ({ value, moves, within }: Subject): string | undefined =>
  moves && within ? concern(within) : value;

/**
 * Whether a button is on: its next tap turns it off, which the second one of a double tap must not do. A tab is not turned
 * off, but leads to its top.
 */
export const isOn = ({ role, selected, checked }: TapProps): boolean | undefined =>
  role === 'tab' ? undefined : (selected ?? checked);

/** A count in its words changes by itself, as others draw, vote or react, and leaves a button what it is. */
const withoutCounts = (words: string) => words.replace(/\p{Nd}+/gu, '');

/** Since when the button that calls this means what it does: it came then, or changed its words, or was turned on or off. */
export function useCameAt(words: string, on?: boolean): RefObject<number> {
  const cameAt = useRef(-Infinity);
  // biome-ignore lint/correctness/useExhaustiveDependencies: with them its meaning changes
  useLayoutEffect(() => {
    cameAt.current = performance.now();
  }, [withoutCounts(words), on]);
  return cameAt;
}

let sceneFrom = -Infinity;

/** A screen or sheet has just come to stand, or has gone and shows what lay beneath it. */
export function changeScene(): void {
  sceneFrom = performance.now();
}

/** When the app has heard of the last tap. */
let heardAt = -Infinity;

/** Whether what changes now answers a tap, whose finger expects it. What comes late or by itself does not. */
export const answersTap = (): boolean => performance.now() - heardAt < ANSWERED_MS;

/** The last tap, what its finger had been meant for, and what it had found there instead. */
let last: (Touch & { meaning: string; counting?: Subject; instead?: string }) | undefined;

/**
 * Whether a tap was meant for what stood there a moment ago: people tap twice, also because a slow phone does not answer,
 * and by then the first tap may have put another button under their finger. Asked once for each tap, which it remembers.
 * Taps on a button that does not answer count too: on a slow line people go on tapping until something else stands there.
 */
export function isStray(tap: Touch, button: string, subject: Subject, cameAt = -Infinity): boolean {
  heardAt = performance.now();
  const meaning = `${button} ${concern(subject)}`;
  const again = last && tap.time - last.time < HEARD_LATE_MS && distance(tap, last) < SAME_PLACE;
  const counting = countingAround(subject);
  // A finger that comes from another button has not meant this one, though every tap on it counts.
  const goesOn = counting !== undefined && counting === last?.counting;
  if (last && again && last.meaning !== meaning && !goesOn) {
    const readFrom = Math.max(last.time, cameAt, sceneFrom);
    if (tap.time - readFrom < UNREAD_MS) {
      // Whoever goes on tapping has read it in the end. Of what has only moved or changed, the first tap on it tells since when.
      if (cameAt < last.time && last.instead !== meaning) last = { ...last, ...tap, instead: meaning };
      return true;
    }
  }
  last = { ...tap, meaning, counting };
  return isUnread(subject, tap.time) && !counting;
}
