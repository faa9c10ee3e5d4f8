// What people do with Poofs. The server hears of it, also when there is no connection just then.
import { request } from '@/core/api';
import { deliver } from '@/core/outgoing/deliver';
import { type SentKey, sendingKey } from '@/core/outgoing/key';
import { createOutgoing } from '@/core/outgoing/outgoing';
import type { ReactionKind } from '@/design/icons/reactions';
import type { CaptureKind } from '@/media/protected/captureKinds';
import { BOOFS, type BoofDeeds, type BoofReportReason, boofPath } from './boof';
import { refreshAfterChange } from './tray';

/** They go out by themselves, after a restart too. */
export const deeds = createOutgoing('boof-deeds', {
  unattended: true,
  async send(record, signal) {
    await deliver(record, { signal });
    void refreshAfterChange();
  },
});

const deed = <Name extends keyof BoofDeeds>(
  boofId: string,
  name: Name,
  body: BoofDeeds[Name],
  key = sendingKey(),
) => ({
  key,
  place: `${boofId} ${name}`,
  path: `${boofPath(boofId)}/${name}`,
  body,
});
const seen = (boofId: string) => deed(boofId, 'consume', {}, `seen-${boofId}`);
const tell = (boofId: string, name: 'begin' | 'consume', keepalive = false) =>
  request(`${boofPath(boofId)}/${name}`, { method: 'POST', body: {}, keepalive }).catch(() => {});

/** The Poofs on the screen, until it is noted on the device that they were seen. */
const inSight = new Map<string, Promise<unknown>>();

/** From now on the server counts the Poof's time. Should it hear nothing more, the next start of the app tells it. */
export function beginBoof(userId: string, boofId: string): void {
  inSight.set(
    boofId,
    deeds.reserve(userId, seen(boofId)).catch(() => {}),
  );
  void tell(boofId, 'begin');
}

/** Marks a Poof as seen for good. */
export async function consumeBoof(userId: string, boofId: string): Promise<void> {
  const noted = inSight.get(boofId);
  inSight.delete(boofId);
  await noted;
  await deeds.send(userId, seen(boofId));
}

/** The same in a page that ends, from which only a call still gets out. */
export const consumeAtPageEnd = (boofId: string): void => void tell(boofId, 'consume', true);

/** Whether a Poof was seen on this device, which the server may not have heard yet. */
export const wasSeen = async (userId: string, boofId: string): Promise<boolean> =>
  !inSight.has(boofId) && (await deeds.at(userId, seen(boofId).place)).length > 0;

/** The empty text takes the reaction back. */
export function reactBoof(userId: string, boofId: string, reaction: ReactionKind | ''): Promise<unknown> {
  const reacting = deed(boofId, 'react', { reaction });
  // An earlier choice that still waits would come after this one. They were read for `wasSeen`; to read them once more
  // would take time, and the app may end right after the tap.
  for (const { key } of deeds.held(reacting.place)) deeds.drop(userId, key);
  return deeds.send(userId, reacting);
}

export const reportBoofCapture = (userId: string, boofId: string, kind: CaptureKind): void =>
  void deeds.send(userId, deed(boofId, 'capture', { kind }));

export const reportBoof = (userId: string, boofId: string, reason: BoofReportReason): void =>
  void deeds.send(userId, deed(boofId, 'report', { reason }));

/** Nothing comes under this key any more, and what has come is taken back. */
export const takeBackBoof = (userId: string, key: string): void =>
  void deeds.send(userId, {
    key: `discard-${key}`,
    place: 'discard',
    path: `${BOOFS}/discard`,
    body: { key } satisfies SentKey,
  });
