/** A phone's text field draws emoji in the system's font, whatever family it is given. */
export const emojiFirst = (_emoji: string, family: string | undefined) => family;
