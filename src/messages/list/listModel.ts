import type { CopyChooser } from '@/design/copy';
import type { MessagePreview } from '../state/content';
import type { ThreadSummary } from '../state/records';
import { DM_PINGS, isDmPing } from './pings';

export interface ListView {
  rows: ThreadSummary[];
  requests: ThreadSummary[];
  /** Whether the rows are the requests. */
  inRequests: boolean;
}

export function listView(
  threads: ThreadSummary[],
  readIds: readonly string[],
  showRequests: boolean,
): ListView {
  const all = threads.map((thread) => (readIds.includes(thread.id) ? { ...thread, unreadCount: 0 } : thread));
  const requests = all.filter(({ isRequest }) => isRequest);
  const inRequests = showRequests && requests.length > 0;
  const shown = inRequests ? requests : all.filter(({ isRequest }) => !isRequest);
  const rows = [...shown.filter(({ pinned }) => pinned), ...shown.filter(({ pinned }) => !pinned)];
  return { rows, requests, inRequests };
}

/** The line under a conversation's name; `opened` is its last message, once this device has opened it. */
export function previewLine(
  thread: ThreadSummary,
  opened: MessagePreview | undefined,
  copy: CopyChooser['copy'],
): string {
  const kind = opened?.kind ?? thread.lastMessageKind;
  const text = () => {
    if (isDmPing(kind)) return DM_PINGS[kind].symbol;
    switch (kind) {
      case 'voice':
        return copy('Voice message', 'رسالة صوتية');
      case 'photo':
      case 'image':
        return copy('Photo', 'صورة');
      case 'sticker':
        return copy('Sticker', 'ملصق');
      case 'music':
      case 'track':
        return copy('Song', 'أغنية');
      case 'live_location':
      case 'live_update':
      case 'live_stop':
        return copy('Live location', 'موقع مباشر');
      default:
        return opened?.body.trim() || thread.lastMessage || copy('Message', 'رسالة');
    }
  };
  return thread.lastFromMe ? copy('You: {text}', 'أنت: {text}', { text: text() }) : text();
}
