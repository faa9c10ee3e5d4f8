import { AsyncResource } from 'node:async_hooks';
import os from 'node:os';
import { told } from './trouble';

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/** How long a leap of the computer's clock has to last before it is believed. */
const PROOF = 5 * MINUTE;
/** What setting a clock right now and then amounts to. More is a leap. */
const SLIGHT = 5 * SECOND;

/** A timer looks at the clock this often, in case it has leapt; and Node's own timers stand still in a sleep. */
const LONGEST_WAIT = MINUTE;

interface Timer {
  due: number;
  delay: number;
  work: () => unknown;
  timeout?: ReturnType<typeof setTimeout>;
}

let ahead = 0;
const timers = new Set<Timer>();

/** Counts on while the computer sleeps, which `performance.now` need not do, and nobody can set it. */
const sleptUntilNow = () => os.uptime() * SECOND - performance.now();

/** Our time, and what else was read when it was last looked at. */
let time = Date.now();
let tick = performance.now();
let slept = sleptUntilNow();
let doubtedSince: number | undefined;

/** Does what has to be done before anybody goes by a clock that is set back by so much, and then calls `done`. */
type Correct = (lead: number, done: () => void) => Promise<unknown>;

let correct: Correct | undefined;

/** No timer waits longer than it was set for, though the clock that it was set by was ahead. */
function shortenTimers() {
  for (const timer of timers) timer.due = Math.min(timer.due, time + ahead + timer.delay);
}

function believe() {
  time = Date.now();
  doubtedSince = undefined;
  shortenTimers();
}

function believeOnceCorrected(lead: number) {
  if (!correct || lead < 0) return believe();
  // It is done only once, however long it takes.
  doubtedSince = Infinity;
  correct(lead, believe).catch((error) => {
    console.error('Dates stay ahead:', told(error));
    believe();
  });
}

/** A computer that has just started is often slow, until it has heard from others what time it is. */
const isJustSetRight = (lead: number) => lead < 0 && os.uptime() * SECOND < HOUR;

/**
 * The computer's time. When its clock leaps, time goes on from where it was until the leap has proved to last: what is
 * deleted by a wrong clock does not come back, and what is dated by it stands in the wrong place. A slight lead is
 * lost at half the pace, so that time never turns back.
 */
function steadyTime(): number {
  const before = time;
  const passed = performance.now() - tick;
  tick += passed;
  time += passed;
  const lead = () => time - Date.now();
  const isLeap = () => Math.abs(lead()) > SLIGHT;
  if (isLeap()) {
    // Measured less exactly than the rest.
    const known = slept;
    slept = Math.max(slept, sleptUntilNow());
    time += slept - known;
  }
  if (!isLeap()) {
    doubtedSince = undefined;
    time = Math.max(Date.now(), (before + time) / 2);
  } else {
    doubtedSince ??= tick;
    if (tick - doubtedSince >= PROOF || isJustSetRight(lead())) believeOnceCorrected(lead());
  }
  return Math.floor(time);
}

const now = () => steadyTime() + ahead;

function arm(timer: Timer) {
  clearTimeout(timer.timeout);
  const wait = Math.min(Math.max(0, timer.due - now()), LONGEST_WAIT);
  timer.timeout = setTimeout(() => (timer.due <= now() ? fire(timer) : arm(timer)), wait);
}

function cancel(timer: Timer): boolean {
  clearTimeout(timer.timeout);
  return timers.delete(timer);
}

async function attempt(work: Timer['work']) {
  try {
    await work();
  } catch (error) {
    console.error('A timer:', told(error));
  }
}

async function fire(timer: Timer) {
  if (cancel(timer)) await attempt(timer.work);
}

/** Does `work` once, and answers how to call it off. */
function after(delay: number, work: () => unknown): () => void {
  const timer = { due: now() + delay, delay, work };
  timers.add(timer);
  arm(timer);
  return () => void cancel(timer);
}

/** Does `work` again and again, never twice at a time, and answers how to call it off. */
function every(pause: number, work: () => unknown): () => void {
  let isWanted = true;
  const turn = async () => {
    try {
      await work();
    } finally {
      if (isWanted) callOff = after(pause, turn);
    }
  };
  let callOff = after(pause, turn);
  return () => {
    isWanted = false;
    callOff();
  };
}

/** The same, and the first time at once. What fails then, as on a full disk, is tried again in its turn. */
async function everyFromNow(pause: number, work: () => Promise<unknown>): Promise<() => void> {
  await attempt(work);
  return every(pause, work);
}

/** The server's time, and the timers that go by it. */
export const clock = {
  now,
  date: () => new Date(now()),

  /** The latest that it may be: what is over by then is not shown, but deleted only when it is over by `now`. */
  latest: () => Math.max(now(), Date.now() + ahead),

  /** Without the leaps of tests. */
  real: steadyTime,
  /** How far the computer's clock stands from ours while it is in doubt, for a library that goes by it. */
  leap() {
    const steady = steadyTime();
    return doubtedSince === undefined ? 0 : Date.now() - steady;
  },

  /** The answer ends it. */
  beforeCorrection(work: Correct): () => void {
    // Whoever looks at the clock next may be in the middle of a transaction, which this must not join.
    const own = AsyncResource.bind(work);
    correct = own;
    return () => {
      if (correct === own) correct = undefined;
    };
  },

  after,
  every,
  everyFromNow,

  /** For tests: leaps ahead, and answers when all that fell due is done. */
  async advance(by: number): Promise<void> {
    ahead += by;
    const due = [...timers].filter((timer) => timer.due <= now()).sort((one, other) => one.due - other.due);
    for (const timer of due) await fire(timer);
    for (const timer of timers) arm(timer);
  },

  /** For tests: back to the real time. */
  reset() {
    ahead = 0;
    shortenTimers();
    for (const timer of timers) arm(timer);
  },
};
