import type { Pair } from '@/design/sentence';
import type { ConversationList } from '@/messages/state/records';
import { GAME_NAMES, isArcadeGame } from '../catalogue';
import type { ArcadeRoom } from '../table/room';

/** In English for everybody: a conversation draws its own card from the link. */
export function inviteText(
  { id, code, game, teamMode, maxPlayers, shareUrl }: ArcadeRoom,
  site: string,
): string {
  const size = teamMode ? '2v2 Teams' : `${maxPlayers}P`;
  const name = isArcadeGame(game) ? GAME_NAMES[game][0] : 'Arcade';
  return `Join my ${size} ${name} table! Code: ${code}\n${shareUrl ?? `${site}/arcade/room/${id}`}`;
}

export type Invitee = {
  key: string;
  name: string;
  /** A handle, or what kind of row this is. */
  detail: string | Pair;
  avatarUrl?: string;
} & ({ threadId: string; userId?: string } | { threadId?: undefined; userId: string });

/** The conversations, and the friends with whom there is none yet. To invite a stranger would accept their request. */
export function inviteesOf({ threads, recipients }: Pick<ConversationList, 'threads' | 'recipients'>) {
  const chats = threads
    .filter(({ isRequest, blocked }) => !isRequest && !blocked)
    .map(({ id, isGroup, otherName, otherUsername, otherUserId, otherAvatarUrl }): Invitee => {
      const chat = { key: `thread:${id}`, name: otherName, avatarUrl: otherAvatarUrl, threadId: id };
      if (isGroup) return { ...chat, detail: ['Group', 'قروب'] };
      return {
        ...chat,
        detail: otherUsername ? `@${otherUsername}` : ['Direct chat', 'محادثة'],
        userId: otherUserId,
      };
    });
  const friends = recipients
    .filter(({ id }) => !chats.some(({ userId }) => userId === id))
    .map(
      ({ id, name, username, avatarUrl }): Invitee => ({
        key: `user:${id}`,
        name,
        detail: username ? `@${username}` : ['Friend', 'صاحب'],
        avatarUrl,
        userId: id,
      }),
    );
  return { chats, friends };
}
