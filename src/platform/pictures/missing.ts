import { useEffect, useState } from 'react';
import { createEvent } from '../event';

const FIRST_PAUSE = 3000;
/** Browsers take a pause of weeks for none at all. */
const LONGEST_PAUSE = 60 * 60_000;

const retried = createEvent();

/** For whoever learns that the connection is back. */
export const retryPictures = retried.tell;
export const onRetry = retried.on;

/**
 * Whether this picture could not be loaded, and what to call when it fails. It is tried again by `retryPictures`, and by
 * itself after ever longer pauses: its own request may have failed while all others went through.
 */
export function useMissing(uri: string | undefined): [isMissing: boolean, onError: () => void] {
  const [failed, setFailed] = useState({ uri, times: 0, rests: false });
  const { times, rests } = failed;
  useEffect(() => {
    if (!rests) return;
    const tryAgain = () => setFailed((held) => ({ ...held, rests: false }));
    const timer = setTimeout(tryAgain, Math.min(FIRST_PAUSE * 2 ** (times - 1), LONGEST_PAUSE));
    const stop = retried.on(tryAgain);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [times, rests]);
  const onError = () =>
    setFailed((held) => ({ uri, times: held.uri === uri ? held.times + 1 : 1, rests: true }));
  return [rests && failed.uri === uri, onError];
}
