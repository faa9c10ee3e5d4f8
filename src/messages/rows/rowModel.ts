import { mediaUrl } from '@/core/mediaUrls';
import { daysBetween, formatDate, localDay } from '@/core/time/dates';
import { isQuiet } from '../engine/content';
import type { MessageData } from '../state/content';
import { type ChatMessage, isPending, kindOf, REACTIONS, senderOf, type Thread } from '../thread/chatMessage';

/** All that a row draws. Its fields stay the same from one load to the next unless the row has changed. */
export interface RowModel {
  message: ChatMessage;
  own: boolean;
  sender: string;
  /** Whether the sender's name stands over the message. */
  named: boolean;
  read: boolean;
  /** When the row above was written; none for the first. */
  previousAt?: string;
  /** When today began. Each time of day is written anew once that moves, by midnight or a journey. */
  today: string;
  /** The message that this one answers, if it is loaded. */
  quoted?: ChatMessage;
  quotedSender?: string;
  reactions: string;
  /** The newest position of a live location, its time, and whether the sharing has ended. */
  position?: MessageData;
  positionAt?: string;
  ended?: boolean;
}

/** A reaction is drawn inside somebody else's bubble, where it must not put words in their mouth. */
const emojiOf = ({ opened }: ChatMessage) =>
  opened?.kind === 'reaction' && REACTIONS.has(opened.body) ? opened.body : [];

function liveState(share: ChatMessage, attached: readonly ChatMessage[], thread: Thread, now: number) {
  const followUps = attached.filter(({ senderId }) => senderId === share.senderId);
  const newest = followUps.findLast((message) => kindOf(message) === 'live_update') ?? share;
  const stopped = followUps.some((message) => kindOf(message) === 'live_stop');
  return {
    position: newest.opened?.data,
    positionAt: newest.createdAt,
    // Once one of the two has blocked the other, nothing goes out any more that could say so.
    ended: stopped || thread.blocked || (share.opened?.data?.until ?? 0) * 1000 <= now,
  };
}

/** The rows of a chat, oldest first. Reactions and the follow-ups of a live location go into the row that they name. */
export function rowsOf(
  messages: readonly ChatMessage[],
  thread: Thread,
  refreshedAt: number,
  today: string,
): RowModel[] {
  const listed: ChatMessage[] = [];
  const byId = new Map<string | undefined, ChatMessage>();
  const byTarget = new Map<string | undefined, ChatMessage[]>();
  for (const message of messages) {
    byId.set(message.id, message);
    const target = message.opened?.data?.target;
    if (!isQuiet(kindOf(message))) listed.push(message);
    else if (byTarget.has(target)) byTarget.get(target)?.push(message);
    else byTarget.set(target, [message]);
  }

  return listed.map((message, place) => {
    const own = message.senderId === thread.viewerId;
    const attached = byTarget.get(message.id) ?? [];
    const quoted = byId.get(message.opened?.replyTo);
    return {
      message,
      own,
      sender: senderOf(message, thread),
      named: thread.isGroup && !own,
      read: own && !isPending(message) && message.createdAt <= (thread.otherLastReadAt ?? ''),
      previousAt: listed[place - 1]?.createdAt,
      today,
      quoted,
      quotedSender: quoted && senderOf(quoted, thread),
      reactions: attached.flatMap(emojiOf).join(' '),
      ...(kindOf(message) === 'live_location' && liveState(message, attached, thread, refreshedAt)),
    };
  });
}

const dayOf = (time: string) => localDay(Date.parse(time));

export function dayLabel(time: string, today: string): string {
  const daysAgo = daysBetween(dayOf(time), dayOf(today));
  if (daysAgo <= 0) return 'Today';
  if (daysAgo === 1) return 'Yesterday';
  // After a year the day alone would mean the last one of that name.
  const year = daysAgo < 365 ? undefined : 'numeric';
  return formatDate(time, undefined, { weekday: 'long', month: 'short', day: 'numeric', year });
}

/** The label over the first row of a day; nothing for the others. */
export const separatorOf = ({ message: { createdAt }, previousAt, today }: RowModel): string | undefined =>
  previousAt && dayOf(previousAt) === dayOf(createdAt) ? undefined : dayLabel(createdAt, today);

export const timeOfDay = (time: string) =>
  formatDate(time, undefined, { hour: 'numeric', minute: '2-digit' });

export const timeLine = ({ createdAt, editedAt, isUnsent }: ChatMessage): string =>
  timeOfDay(createdAt) + (editedAt && !isUnsent ? ' · edited' : '');

/** The picture of a photo or sticker. */
export const pictureOf = ({ opened }: ChatMessage): string | undefined =>
  mediaUrl(opened?.stickerUrl) ?? opened?.mediaUri;

/** The link that opens a place in a maps app; nothing for a place that is not on earth. */
export function geoLink({ lat = Number.NaN, lon = Number.NaN }: MessageData = {}): string | undefined {
  return Math.abs(lat) <= 90 && Math.abs(lon) <= 180 ? `geo:${lat},${lon}?q=${lat},${lon}` : undefined;
}
