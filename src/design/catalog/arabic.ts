// What `<Text translate>` needs of the catalogue. It is fetched only for those who read Arabic.

let byEnglish: ReadonlyMap<string, string> | undefined;

/** Never fails: without the texts their English shows, and the next call tries again. */
export async function loadArabic(): Promise<void> {
  byEnglish ??= (await import('./lookedUp').catch(() => undefined))?.ARABIC_BY_ENGLISH;
}

export const arabicOf = (english: string): string | undefined => byEnglish?.get(english);
