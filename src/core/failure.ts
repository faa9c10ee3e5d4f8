import { inReadersLanguage } from '@/design/readersLanguage';

/**
 * What a failed action says to the person: the server's own words when it sent any, in the reader's language where
 * the catalogue has them. `otherwise` is shown as it is given.
 */
export const failureMessage = (failure: unknown, otherwise = 'Please try again.'): string =>
  failure instanceof Error && failure.message ? inReadersLanguage(failure.message) : otherwise;
