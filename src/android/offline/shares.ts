import { createOutgoing } from '@/core/outgoing/outgoing';

/** Pictures of posts that are shared by one tap. Each lies here only until its sharer has been told how it went. */
export const shares = createOutgoing('shares', { unattended: true });
