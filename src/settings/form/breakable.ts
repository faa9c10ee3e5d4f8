/** An address has no spaces: this lets a long one go on in the next line at its "@" or at a dot. */
export const breakable = (email: string) => email.replace(/[@.]/g, '\u200B$&');
