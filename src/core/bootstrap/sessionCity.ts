import { request } from '@/core/api';
import { announcePosted } from '@/core/posting/postEvents';
import { HOUR, startOfDay } from '@/core/time/dates';
import { serverNow } from '@/core/time/serverNow';
import { alert } from '@/design/controls/alert';
import { currentPosition, lastPosition, locationAllowed } from '@/platform/sensors/location';

export type SentCity = { latitude: number; longitude: number } | { confirm: true };

/** The sign-in and the day of the last report. The app may run for weeks, and its owner travel meanwhile. */
let reported = '';
let reporting = '';

const twoDecimals = (degrees: number) => Math.round(degrees * 100) / 100;

/** Tells the server, once a day and after a flight, roughly where the phone is. Never asks for anything. */
export async function reportSessionCity(
  generation: number,
  message: (city: string) => string,
): Promise<void> {
  const now = `${generation} ${startOfDay(serverNow())}`;
  if (reported === now || reporting === now) return;
  reporting = now;
  try {
    if (!(await locationAllowed())) return;
    const { latitude, longitude } = (await lastPosition(HOUR)) ?? (await currentPosition('low'));
    const body: SentCity = { latitude: twoDecimals(latitude), longitude: twoDecimals(longitude) };
    const answer = await request<{ updated?: string }>('/api/mobile/session-city', { method: 'POST', body });
    reported = now;
    if (!answer?.updated) return;
    // The timeline's cover still shows the other city.
    announcePosted();
    alert(message(answer.updated));
  } catch {
    // The next check tries again.
  } finally {
    reporting = '';
  }
}

export async function confirmSessionCity(): Promise<void> {
  await request('/api/mobile/session-city', {
    method: 'POST',
    body: { confirm: true } satisfies SentCity,
  }).catch(() => {});
}
