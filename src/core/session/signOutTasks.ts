import { createEvent } from '@/platform/event';

const signOut = createEvent();

/** Has a feature forget what it holds for the signed-in user at the moment of every sign-out. */
export const onSignOut = signOut.on;
export const runSignOutTasks = signOut.tell;
