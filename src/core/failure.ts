/** What a failed action says to the person: the server's own words when it sent any. */
export const failureMessage = (failure: unknown, otherwise = 'Please try again.'): string =>
  (failure instanceof Error && failure.message) || otherwise;
