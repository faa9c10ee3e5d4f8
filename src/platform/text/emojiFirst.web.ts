/** Named first, the emoji font draws its emoji and leaves all else to the family. */
export const emojiFirst = (emoji: string, family: string | undefined) => family && `${emoji}, ${family}`;
