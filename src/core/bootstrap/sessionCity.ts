import { request } from '@/core/api';
import { HOUR } from '@/core/time/dates';
import { alert } from '@/design/controls/alert';
import { currentPosition, lastPosition, locationAllowed } from '@/platform/sensors/location';

export type SentCity = { latitude: number; longitude: number } | { confirm: true };

let reported = -1;
let reporting = -1;

const twoDecimals = (degrees: number) => Math.round(degrees * 100) / 100;

/** Tells the server, once per account generation, roughly where the phone is. Never asks for anything. */
export async function reportSessionCity(
  generation: number,
  message: (city: string) => string,
): Promise<void> {
  if (reported === generation || reporting === generation) return;
  reporting = generation;
  try {
    if (!(await locationAllowed())) return;
    const { latitude, longitude } = (await lastPosition(HOUR)) ?? (await currentPosition('low'));
    const body: SentCity = { latitude: twoDecimals(latitude), longitude: twoDecimals(longitude) };
    const answer = await request<{ updated?: string }>('/api/mobile/session-city', { method: 'POST', body });
    reported = generation;
    if (answer?.updated) alert(message(answer.updated));
  } catch {
    // The next check tries again.
  } finally {
    reporting = -1;
  }
}

export async function confirmSessionCity(): Promise<void> {
  await request('/api/mobile/session-city', {
    method: 'POST',
    body: { confirm: true } satisfies SentCity,
  }).catch(() => {});
}
