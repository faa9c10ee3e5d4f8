import { findNodeHandle, NativeModules, type View } from 'react-native';

const owned = new WeakSet<View>();

/**
 * For a board where fingers slide or drag, at its first touch: a movement that begins beside the phone's edge would else be
 * the system's "back", and end the game. The system grants this to the lower 200 points.
 */
export function ownSwipes(board: View | null): void {
  if (!board || owned.has(board)) return;
  owned.add(board);
  NativeModules.ZembLook.ownSwipes(findNodeHandle(board));
}
