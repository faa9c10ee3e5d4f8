import { request } from '@/core/api';
import { failureMessage } from '@/core/failure';
import { ORIGIN } from '@/core/mediaUrls';

/** Asks for a reset link and gives the line to show: the same one whether or not the address has an account. */
export async function requestPasswordReset(email: string): Promise<string> {
  try {
    const body = { email, redirectTo: `${ORIGIN}/reset-password` };
    await request('/api/auth/request-password-reset', { method: 'POST', body });
    return 'If that email has an account, a reset link is on its way.';
  } catch (failure) {
    return failureMessage(failure);
  }
}
