/** Where the server names none. */
const USERNAME_MIN_LENGTH = 4;

/** The first rule that a name breaks. The server holds names to the same rules. */
export function usernameProblem(text: string, minLength = USERNAME_MIN_LENGTH): string | null {
  if (!text) return null;
  if (/\W/.test(text)) return 'Use only English letters, numbers and _ (no dots or spaces).';
  if (text.length < minLength) return `At least ${minLength} characters.`;
  if (text.length > 24) return '24 characters at most.';
  if (/^_|_$/.test(text)) return 'Start and end with a letter or number.';
  if (/^\d+$/.test(text)) return "Can't be only numbers.";
  return null;
}
