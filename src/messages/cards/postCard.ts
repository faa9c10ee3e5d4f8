import { type MessageData, roomContent } from '../state/content';
import type { PostCardData } from '../state/records';

const PREVIEW_LENGTH = 280;

/** The message that carries a post, from the card that the server signed. */
export function postCardContent(card: Omit<PostCardData, 'username'> & { username?: string | null }): string {
  const { postId, authorId, name, username, text, createdAt, sig } = card;
  const data = { postId, authorId, name, username: username ?? '', text, createdAt, sig };
  return roomContent(`↻ ${name}: ${text.slice(0, PREVIEW_LENGTH)}`, 'post', data);
}

const cut = (value: unknown, length: number) => (typeof value === 'string' ? value.slice(0, length) : '');

/** A received card as it is drawn, and as the server is asked about it. */
export const receivedCard = (data: MessageData) => ({
  postId: cut(data.postId, 80),
  authorId: cut(data.authorId, 80),
  name: cut(data.name, 200),
  username: cut(data.username, 80) || null,
  text: cut(data.text, 2000),
  createdAt: cut(data.createdAt, 40),
  sig: cut(data.sig, 100),
});
