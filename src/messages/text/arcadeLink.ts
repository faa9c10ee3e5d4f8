const ROOM_LINK = /(?:https?:\/\/[^\s/]+|zemb:\/\/)\/?arcade\/room\/([\w-]{4,64})/i;

export interface ArcadeRoomLink {
  roomId: string;
  /** The text without the link. */
  caption: string;
}

/** The first link to an arcade table in a text. */
export function arcadeLink(text: string): ArcadeRoomLink | null {
  const found = ROOM_LINK.exec(text);
  return found && { roomId: found[1], caption: text.replace(found[0], () => '').trim() };
}

/** For where no table can be shown: its address tells nobody anything. */
export const withoutTable = (text: string): string => arcadeLink(text)?.caption || text;
