import { createOutgoing } from '@/core/outgoing/outgoing';

/** Where earlier versions kept the pictures of posts that are shared by one tap. */
export const shares = createOutgoing('shares', { unattended: true });
