import { createEvent } from '@/platform/event';

const posted = createEvent();
const audience = createEvent();
const removed = createEvent<[postId: string]>();

/** A post was published, or something under it, or its author, changed after the reader had left that page. */
export const onPosted = posted.on;
export const announcePosted = posted.tell;

/** Friends, blocks, mutes or the inner circle changed, and with them what the viewer sees. */
export const onAudienceChanged = audience.on;
export const announceAudienceChanged = audience.tell;

export const onRemoved = removed.on;
export const announceRemoved = removed.tell;
