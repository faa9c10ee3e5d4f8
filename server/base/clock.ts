export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/** Node fires a longer timeout at once. */
const LONGEST_WAIT = 2 ** 31 - 1;

interface Timer {
  due: number;
  work: () => unknown;
  timeout?: ReturnType<typeof setTimeout>;
}

let ahead = 0;
const timers = new Set<Timer>();

let last = { time: Date.now(), tick: performance.now() };

/** The computer's time. When its clock is set back, time goes on from where it was until the clock has caught up. */
function steadyTime(): number {
  const tick = performance.now();
  last = { time: Math.max(Date.now(), last.time + tick - last.tick), tick };
  return Math.floor(last.time);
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

async function fire(timer: Timer) {
  try {
    if (cancel(timer)) await timer.work();
  } catch (error) {
    console.error('A timer', error);
  }
}

/** Does `work` once, and answers how to call it off. */
function after(delay: number, work: () => unknown): () => void {
  const timer = { due: now() + delay, work };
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

/** The server's time, and the timers that go by it. */
export const clock = {
  now,
  date: () => new Date(now()),
  after,
  every,

  /** For tests: leaps ahead, and answers when all that fell due is done. */
  async advance(time: number): Promise<void> {
    ahead += time;
    const due = [...timers].filter((timer) => timer.due <= now()).sort((one, other) => one.due - other.due);
    for (const timer of due) await fire(timer);
    for (const timer of timers) arm(timer);
  },

  /** For tests: back to the real time. */
  reset() {
    ahead = 0;
  },
};
