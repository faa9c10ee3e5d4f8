// tools/web/libraries.cjs puts this in the place of the web library's own, which asks the browser anew, and for long, at
// every text whose language is English.
export const isLocaleRTL = (locale: string): boolean => locale.startsWith('ar');
