import { createEvent } from '@/platform/event';

const threadRead = createEvent<[threadId: string]>();

/** Hears of every conversation that has just been read. */
export const onThreadRead = threadRead.on;
export const announceThreadRead = threadRead.tell;
