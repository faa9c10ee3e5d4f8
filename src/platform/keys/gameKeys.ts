/** `key` is named as browsers name it, letters and digits by their place on the keyboard: "ArrowUp", " ", "x". */
export type KeyListener = (key: string, change: 'down' | 'repeat' | 'up') => void;

/** Hears the keys that steer a game, until the answer is called. The phone is played by touch alone. */
export const watchKeys =
  (_keys: readonly string[], _listener: KeyListener): (() => void) =>
  () => {};
