import { onSignOut } from '@/core/signOutTasks';
import { createStore } from '@/core/store';

/** One author's photos that vanish after a look. */
export interface BoofGroup {
  userId: string;
  /** The viewer's own group. */
  isOwn: boolean;
  name: string;
  totalCount: number;
  unseenCount: number;
  /** Another value whenever the group gets a newer photo. */
  latestAt: string;
}

export interface BoofsTray {
  canCreate: boolean;
  authors: readonly BoofGroup[];
}

const EMPTY: BoofsTray = { canCreate: false, authors: [] };
const tray = createStore(EMPTY);

export const useBoofsTray = tray.use;

export const clearBoofsForSignOut = (): void => tray.set(EMPTY);
onSignOut(clearBoofsForSignOut);

/** Until Poofs can be taken and sent, nothing fills the tray: no ring shows and nothing offers the camera. */
export const refreshBoofsTray = (): Promise<void> => Promise.resolve();

export const authorBoofGroup = (userId: string | null | undefined, held = tray.get()): BoofGroup | null =>
  (userId && held.authors.find((group) => group.userId === userId)) || null;

export function unseenBoofCount(userId: string | null | undefined, held = tray.get()): number {
  const group = userId && held.authors.find((each) => each.userId === userId && !each.isOwn);
  return group ? group.unseenCount : 0;
}
