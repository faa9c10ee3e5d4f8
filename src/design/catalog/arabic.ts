// What `<Text translate>` needs of the catalogue. It is fetched only for those who read Arabic.

let catalogue: typeof import('./lookedUp') | undefined;

export const hasArabic = () => catalogue !== undefined;

/** Never fails: without the texts their English shows, and the next call tries again. */
export async function loadArabic(): Promise<void> {
  catalogue ??= await import('./lookedUp').catch(() => undefined);
}

export const arabicOf = (english: string): string | undefined => catalogue?.ARABIC_BY_ENGLISH.get(english);

/** The sentence that a failure was made from, with its values. */
export const failureIn = (text: string) => catalogue?.failureIn(text);

/** The same of a label. */
export const labelIn = (text: string) => catalogue?.labelIn(text);
