import { createStore } from '@/core/store';

/** Whether a phone's app has opened where the system had ended it, and not at its start. */
export const broughtBack = createStore(false);
