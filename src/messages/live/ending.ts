import { accountScope } from '@/core/account';
import { hasStatus, isRefusal } from '@/core/failure';
import { MINUTE } from '@/core/time/dates';
import { serverNow } from '@/core/time/serverNow';
import { roomContent } from '../state/content';
import { MessageCrypto } from '../state/messageCrypto';
import { newKey } from '../state/outgoingMessages';
import { shareOf } from './share';

/** From now on no position goes out. Where the readers cannot be told it fails, and `followShare` tells them later. */
export async function stopShare(owner: string | null): Promise<void> {
  const held = shareOf(owner ?? '');
  const share = await held.load();
  if (!owner || !share || !accountScope(owner)) return;
  const { thread, target, until, ending = newKey() } = share;
  if (!share.ending) await held.set({ ...share, ending });
  try {
    // Later everybody reads by the clock that it is over.
    if (serverNow() < until + MINUTE) {
      const content = roomContent('Live location ended', 'live_stop', { target });
      await MessageCrypto.send(thread, content, { id: ending });
    }
  } catch (failure) {
    // Whoever has been blocked by a reader can tell them nothing, and is to be free for the next share.
    if (!isRefusal(failure) && !hasStatus(failure, 403)) throw failure;
  }
  if (held.get()?.target === target) await held.set(null);
}

/** Ends a share with the message that began it, or with its conversation. Never rejects. */
export async function endShareWith(owner: string, of: { thread?: string; target?: string }): Promise<void> {
  const share = await shareOf(owner).load();
  if (share && (share.thread === of.thread || share.target === of.target))
    await stopShare(owner).catch(() => {});
}
