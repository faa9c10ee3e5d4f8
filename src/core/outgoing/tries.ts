import { useState } from 'react';
import { KEY_HEADER, sendingKey, TRY_HEADER } from './key';

/**
 * For what is sent from its form and keeps no record on the device. Until it has arrived every try means the same
 * thing, also with corrected words. `renew` begins another one, as when its writer has emptied the form.
 */
export function createTries() {
  let key = sendingKey();
  let tried = 0;
  const renew = () => {
    key = sendingKey();
  };
  return {
    renew,
    async run<Answer>(send: (headers: Record<string, string>) => Promise<Answer>): Promise<Answer> {
      tried += 1;
      const answer = await send({ [KEY_HEADER]: key, [TRY_HEADER]: String(tried) });
      renew();
      return answer;
    },
  };
}

export type Tries = ReturnType<typeof createTries>;

export const useTries = () => useState(createTries)[0];
