import { useEffect, useState } from 'react';
import { endingAll } from '@/platform/event';
import { onActiveChange } from '@/platform/system/appState';
import { sameAccount } from '../account';
import type { Outcome } from '../actionStore';
import { isOffline, onConnection } from '../connection';
import { useLatest } from '../latest';

/** "later" is a failure that may pass by itself. */
export type Saved = Outcome | 'later';

/**
 * Saves a value once it has stood still. A save that was dropped is tried again after another delay; one that
 * failed is not, until the value changes; one for "later" also when the connection is back, or the value is left.
 */
export function createAutosave<T>(save: (value: T) => Promise<Saved>, delay: number) {
  /** The value as last saved, or as last seen before the first edit. */
  let baseline: string | undefined;
  let newest: { value: T; text: string } | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let saving = false;
  let isForLater = false;
  const isSameAccount = sameAccount();

  function plan() {
    clearTimeout(timer);
    timer = undefined;
    if (!saving && newest && newest.text !== baseline) timer = setTimeout(send, delay, newest);
  }
  async function send({ value, text }: { value: T; text: string }) {
    timer = undefined;
    // The next account would get what this one has typed.
    if (!isSameAccount()) return;
    saving = true;
    const outcome = await save(value).catch((): Saved => 'failed');
    saving = false;
    isForLater = outcome === 'later';
    // A dropped one may itself have been the retry of a failed one: then nothing is known to be saved.
    baseline = outcome === 'dropped' ? '' : text;
    plan();
  }

  return {
    /** Tells the value as it is now. Until it is edited, it only moves the baseline. */
    see(value: T, edited: boolean): void {
      const text = JSON.stringify(value);
      if (!edited || baseline === undefined) baseline = text;
      else if (text === newest?.text) return;
      newest = { value, text };
      plan();
    },
    /** Saves at once what waits. */
    saveNow(): void {
      if (saving || (timer === undefined && !isForLater)) return;
      clearTimeout(timer);
      if (newest) void send(newest);
    },
  };
}

/**
 * Saves `value`, compared as JSON, `delay` milliseconds after its last change, or when it is left. The system may end an
 * app that was put away, so that counts as leaving too.
 */
export function useAutosave<T>(value: T, edited: boolean, save: (value: T) => Promise<Saved>, delay = 700) {
  const newestSave = useLatest(save);
  const [autosave] = useState(() => createAutosave(newestSave, delay));
  useEffect(() => autosave.see(value, edited));
  useEffect(
    () =>
      endingAll(
        onActiveChange((active) => active || autosave.saveNow()),
        onConnection(() => isOffline() || autosave.saveNow()),
        autosave.saveNow,
      ),
    [autosave],
  );
}
