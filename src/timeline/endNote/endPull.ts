/** Two lines that wait below the end of a list. */
export interface EndNote {
  main: string;
  sub: string;
}

/** Answer to "/api/mobile/end-notes/encouragement". */
export interface EndNoteAnswer {
  note?: EndNote | null;
}

/** Follows a finger that keeps pulling upwards where the list has ended. */
export function createEndPull() {
  let atEnd = false;
  let pulled = 0;
  let lastY: number | null = null;

  const reset = () => {
    pulled = 0;
    lastY = null;
  };
  return {
    reset,
    isAtEnd: () => atEnd,
    /** `rest` is how much of the list lies below the screen. Answers whether the pull is over. */
    scrolled(rest: number): boolean {
      atEnd = rest <= 2;
      if (atEnd || (pulled === 0 && lastY === null)) return false;
      reset();
      return true;
    },
    /** How far the finger, now at `y`, has pulled without a stop. */
    moved(y: number): number {
      const up = lastY === null ? 0 : lastY - y;
      pulled = atEnd && up > 0 ? pulled + up : 0;
      lastY = y;
      return pulled;
    },
  };
}
