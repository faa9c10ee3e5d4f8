/** Shorter presses were meant as taps. */
const SHORTEST_PRESS = 100;
const AFTER_RELEASE = 220;
const AFTER_RETURN = 450;

export interface NudgeHost {
  /** Whether somebody has opened the arcade by holding on this device. */
  wasHeld(): Promise<boolean>;
  remember(): void;
  prefersStill(): Promise<boolean>;
  /** Shows the tip; `still` leaves the wiggle out. */
  show(still: boolean): void;
}

/** Whether the hold is known, and whether a press still waits for its nudge. Both outlive the screen. */
const thisRun = { held: false, waiting: false };

/**
 * The arcade opens when the reader's own picture is held. Who presses it without holding is shown how, until the
 * first hold. A tap opens another screen, so the nudge waits until the reader is back.
 */
export function createArcadeNudge(host: NudgeHost, run = thisRun) {
  let pressedAt = 0;
  let openedByHold = false;
  let focused = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const wasPress = () => !openedByHold && pressedAt > 0 && Date.now() - pressedAt >= SHORTEST_PRESS;

  async function nudge() {
    try {
      if (run.held || (await host.wasHeld())) return;
      const still = await host.prefersStill();
      if (!focused || run.held || !run.waiting) return;
      run.waiting = false;
      host.show(still);
    } catch {
      // A device that cannot tell gets no nudge.
    }
  }
  function nudgeIn(delay: number) {
    clearTimeout(timer);
    timer = setTimeout(() => {
      if (focused && run.waiting) nudge();
    }, delay);
  }

  return {
    pressIn() {
      openedByHold = false;
      pressedAt = Date.now();
    },
    /** Also after a hold and when the finger slid off. */
    pressOut() {
      if (!wasPress()) return;
      run.waiting = true;
      nudgeIn(AFTER_RELEASE);
    },
    /** The tap itself; it may come before or after the end of the press. */
    letGo() {
      if (wasPress()) run.waiting = true;
      pressedAt = 0;
    },
    hold() {
      openedByHold = true;
      pressedAt = 0;
      run.waiting = false;
      run.held = true;
      host.remember();
    },
    focus() {
      focused = true;
      if (run.waiting) nudgeIn(AFTER_RETURN);
    },
    blur() {
      focused = false;
      clearTimeout(timer);
    },
  };
}
