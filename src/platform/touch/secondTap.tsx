import {
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { distance, type Touch } from './touches';

// The clock that touches are told by. Only the phone's types do not know it.
declare const performance: { now(): number };

/** Within this time nobody has read what came under the finger meanwhile. */
export const UNREAD_MS = 400;
/** A busy phone hears of a tap only after it has drawn what came later. */
const HEARD_LATE_MS = 5000;
const SAME_PLACE = 24;

/** True around the pieces of a game of quick fingers, where every tap counts. */
export const EveryTapCounts = createContext(false);

interface Subject {
  value: string;
  changedAt: number;
  within?: Subject;
}

export const Concerned = createContext<Subject>({ value: '', changedAt: -Infinity });

interface TapSubjectProps {
  value: string;
  /** It changes with each step of what goes on without a rest, such as a game. */
  quick?: boolean;
  children?: ReactNode;
}

/**
 * Whom or what the taps below concern: the same button of another row, or of the next episode, means another thing. As
 * it changes they rest for a moment, for a finger may be on its way to what stood there.
 */
export function TapSubject({ value, quick, children }: TapSubjectProps) {
  const within = useContext(Concerned);
  const [subject] = useState<Subject>({ value, changedAt: -Infinity, within });
  // Not as it is drawn: until all else is, too, the old one stands on the screen.
  useLayoutEffect(() => {
    if (subject.value === value) return;
    subject.value = value;
    if (!quick) subject.changedAt = performance.now();
  }, [subject, value, quick]);
  return <Concerned value={subject}>{children}</Concerned>;
}

const isUnread = ({ changedAt, within }: Subject, time: number): boolean =>
  (time > changedAt - HEARD_LATE_MS && time < changedAt + UNREAD_MS) ||
  (within !== undefined && isUnread(within, time));

/** When the button that calls this has come. */
export function useCameAt(): RefObject<number> {
  const cameAt = useRef(-Infinity);
  useLayoutEffect(() => {
    cameAt.current = performance.now();
  }, []);
  return cameAt;
}

let sceneFrom = -Infinity;

/** A screen or sheet has just come to stand, or has gone and shows what lay beneath it. */
export function changeScene(): void {
  sceneFrom = performance.now();
}

let last: (Touch & { meaning: string }) | undefined;

/**
 * Whether a tap was meant for what stood there a moment ago: people tap twice, also because a slow phone does not answer,
 * and by then the first tap may have put another button under their finger. Asked once for each tap, which it remembers.
 * Taps on a button that does not answer count too: on a slow line people go on tapping until something else stands there.
 */
export function isStray(tap: Touch, button: string, subject?: Subject, cameAt = -Infinity): boolean {
  const again =
    last !== undefined && tap.time - last.time < HEARD_LATE_MS && distance(tap, last) < SAME_PLACE;
  const readFrom = Math.max(last?.time ?? 0, cameAt, sceneFrom);
  const tooSoon = again && tap.time - readFrom < UNREAD_MS;
  const meaning = `${button} ${subject?.value}`;
  const stray =
    (tooSoon && last?.meaning !== meaning) || (subject !== undefined && isUnread(subject, tap.time));
  last = { ...tap, meaning: tooSoon && last ? last.meaning : meaning };
  return stray;
}
