import type { CopyChooser } from '@/design/copy';
import type { MessagePreview } from '../state/content';
import type { ThreadSummary } from '../state/records';
import { arcadeLink } from '../text/arcadeLink';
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

/** What the server itself tells in place of a last message. Nobody wrote it, so it names no writer. */
export function noticeLine(
  { lastMessage, lastMessageKind, lastMessageCiphertext, lastFromMe }: ThreadSummary,
  copy: CopyChooser['copy'],
): string | undefined {
  if (lastMessageCiphertext) return undefined;
  if (lastMessage === 'Message unsent') return copy('Message unsent', 'تم سحب الرسالة');
  if (lastMessageKind !== 'screenshot') return undefined;
  return lastFromMe
    ? copy('You took a screenshot', 'أخذت لقطة شاشة')
    : copy('took a screenshot', 'انأخذت لقطة شاشة');
}

/** The last message of a conversation, which says nothing before this device has opened it. */
export function previewLine(
  opened: MessagePreview | undefined,
  isOwn: boolean,
  copy: CopyChooser['copy'],
): string {
  if (!opened) return copy('Message', 'رسالة');
  const { kind, body } = opened;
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
      // Its words go with the post, which the list does not ask about.
      case 'post':
        return copy('Post', 'ثوت');
      default:
        // The address of a table tells its reader nothing.
        return (arcadeLink(body)?.caption ?? body.trim()) || copy('Message', 'رسالة');
    }
  };
  return isOwn ? copy('You: {text}', 'أنت: {text}', { text: text() }) : text();
}
