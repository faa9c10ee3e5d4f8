import { request } from '@/core/api';
import { forgetAnswer } from '@/core/data/remoteSource';
import { inWesternDigits } from '@/core/digits';
import { isRefusal } from '@/core/failure';
import { createStore } from '@/core/store';
import { PLACE_PRESETS } from '@/media/places/placeTypes';
import { createQueue } from '@/platform/queue';
import { type AccountSettings, SETTINGS_PATH } from '../accountSettings';
import { COMMANDS, type Edits, heldBy } from './edits';

interface Typed {
  text: string;
  /** Of words: what the account may hold by what this device knows, from before the typing and from each try since. */
  known?: readonly string[];
  /** It goes on showing as it was typed, though the server may have tidied it. */
  isSaved?: boolean;
  /** Why the server does not take it as it is: it waits for another wording. */
  refused?: unknown;
}

/** The server tidies what it takes. */
const tidy = (text: string) => inWesternDigits(text).replace(/\s+/g, ' ').trim();

/** Whether the account keeps its own words, or gets those that were typed here. */
export type Decide = (theirs: string, ours: string) => Promise<'theirs' | 'ours'>;

/** What was typed or chosen in the settings, and is sent by itself. */
export function createTyped() {
  const store = createStore<Readonly<Record<string, Typed>>>({});
  const waiting = () =>
    Object.entries(store.get()).filter(([, { isSaved, refused }]) => !isSaved && !refused);
  const textsOf = (fields: [string, Typed][]): Edits =>
    Object.fromEntries(fields.map(([field, { text }]) => [field, text]));
  /** A page that was left may still be at it when the next one begins: nobody is asked twice. */
  const inTurn = createQueue();

  /** Notes what became of a text, unless it was typed on meanwhile. */
  function note(field: string, text: string, change: Partial<Typed>): void {
    const held = store.get()[field];
    if (held?.text === text) store.patch({ [field]: { ...held, ...change } });
  }

  /** What could not be saved at once may be older than what another device has saved since. */
  async function compare(decide: Decide): Promise<void> {
    const tried = () => waiting().filter(([, { known = [] }]) => known.length > 1);
    if (tried().length === 0) return;
    const account = await request<AccountSettings>(SETTINGS_PATH);
    // As it stands by now: the typing may have gone on.
    for (const [field, { text, known = [] }] of tried()) {
      const theirs = heldBy(account, field);
      if ([...known, text].some((ours) => tidy(ours) === tidy(theirs))) continue;
      const keeps = await decide(theirs, text);
      note(field, text, keeps === 'theirs' ? { text: theirs, isSaved: true } : { known: [...known, theirs] });
    }
  }

  async function saveOne([field, { text, known }]: [string, Typed]): Promise<void> {
    note(field, text, { known: known && [...known, text] });
    // On a slow line a check-in would go on offering the place that was taken back, and go out with it.
    forgetAnswer(PLACE_PRESETS);
    try {
      const body = COMMANDS[field](text);
      await request(SETTINGS_PATH, { method: 'POST', body, keepalive: true, again: true, chooses: field });
      note(field, text, { isSaved: true });
    } catch (failure) {
      // The page was left and opened again over a slow line, and has saved the field since.
      if (!waiting().some(([name]) => name === field)) return;
      note(field, text, { refused: isRefusal(failure) && failure });
      throw failure;
    }
  }

  return {
    /** All that shows in place of what the account holds. */
    use: () => textsOf(Object.entries(store.use())),
    /** What waits to be sent. */
    texts: () => textsOf(waiting()),
    /** For a page that opens: what the account holds shows again, but for what waits. */
    takeUp: () => store.set(Object.fromEntries(waiting())),
    /** The same where somebody comes back to a page: what was refused there stays, to be put right. */
    follow: () =>
      store.set((held) => Object.fromEntries(Object.entries(held).filter(([, { isSaved }]) => !isSaved))),
    /** `stored` is what the account holds, as the page shows it; only words are compared with it later. */
    type(field: string, text: string, stored?: string): void {
      const held = store.get()[field];
      const seen = stored === undefined ? undefined : [held?.isSaved ? held.text : stored];
      store.patch({
        [field]: { text, known: held?.isSaved || held?.refused ? seen : (held?.known ?? seen) },
      });
    },
    async save(decide: Decide): Promise<void> {
      await inTurn(() => compare(decide));
      const results = await Promise.allSettled(waiting().map(saveOne));
      const failed = results.find((result) => result.status === 'rejected');
      if (failed) throw failed.reason;
      // It still stands on the page, which would seem to be saved as a whole.
      const held = Object.values(store.get()).find(({ refused }) => refused);
      if (held) throw held.refused;
    },
  };
}
