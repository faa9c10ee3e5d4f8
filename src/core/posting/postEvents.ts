import { createEvent } from '@/platform/event';

const posted = createEvent();
const written = createEvent();
const audience = createEvent();
const removed = createEvent<[postId: string]>();

/** A post was published, or something under it, or its author, changed after the reader had left that page. */
export const onPosted = posted.on;
export const announcePosted = posted.tell;

/** The reader has sent a post off and is back where they were. It may still be on its way. */
export const onWritten = written.on;
export const announceWritten = written.tell;

/** Friends, blocks, mutes or the inner circle changed, and with them what the viewer sees. */
export const onAudienceChanged = audience.on;
export const announceAudienceChanged = audience.tell;

export const onRemoved = removed.on;
export const announceRemoved = removed.tell;
