/** A phone's screen reader goes by the language of the phone. */
export const usePageLanguage = (_locale: string) => {};
