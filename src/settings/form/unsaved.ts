import { request } from '@/core/api';
import { inWesternDigits } from '@/core/digits';
import { isRefusal } from '@/core/failure';
import { createStore } from '@/core/store';
import { type AccountSettings, SETTINGS_PATH } from '../accountSettings';
import { COMMANDS, type Edits, heldBy } from './edits';

interface Unsaved {
  text: string;
  /** Of words: what the account may hold by what this device knows, from before the typing and from each try since. */
  known?: readonly string[];
  /** Why the server does not take it as it is: it waits for another wording. */
  refused?: unknown;
}

/** The server tidies what it takes. */
const tidy = (text: string) => inWesternDigits(text).replace(/\s+/g, ' ').trim();

/** Whether the account keeps its own words, or gets those that were typed here. */
export type Decide = (field: string, theirs: string, ours: string) => Promise<'theirs' | 'ours'>;

/** What was typed or chosen on a page and the account does not have yet. */
export function createUnsaved() {
  const store = createStore<Readonly<Record<string, Unsaved>>>({});
  const waiting = () => Object.entries(store.get()).filter(([, { refused }]) => !refused);
  const texts = (): Edits => Object.fromEntries(waiting().map(([field, { text }]) => [field, text]));
  /** What the account was last heard to hold: without a connection its page may show what was there before. */
  const heard = new Map<string, string>();

  /** Changes what waits, or ends it, unless it was typed on meanwhile. */
  function settle(field: string, text: string, change?: Partial<Unsaved>): void {
    const { [field]: held, ...others } = store.get();
    if (held?.text === text) store.set(change ? { ...others, [field]: { ...held, ...change } } : others);
  }

  /** What could not be saved at once may be older than what another device has saved since. */
  async function compare(decide: Decide): Promise<void> {
    const tried = () => waiting().filter(([, { known = [] }]) => known.length > 1);
    if (tried().length === 0) return;
    const account = await request<AccountSettings>(SETTINGS_PATH);
    // As it stands by now: the typing may have gone on.
    for (const [field, { text, known = [] }] of tried()) {
      const theirs = heldBy(account, field);
      if ([...known, text, heard.get(field) ?? text].some((ours) => tidy(ours) === tidy(theirs))) continue;
      const keeps = await decide(field, theirs, text);
      heard.set(field, theirs);
      if (keeps === 'theirs') settle(field, text);
    }
  }

  async function saveOne([field, { text, known }]: [string, Unsaved]): Promise<void> {
    settle(field, text, { known: known && [...known, text] });
    try {
      await request(SETTINGS_PATH, {
        method: 'POST',
        body: COMMANDS[field](text),
        again: true,
        chooses: field,
      });
      heard.set(field, text);
      settle(field, text);
    } catch (failure) {
      // The page was left and opened again over a slow line, and has saved the field since.
      if (!(field in store.get())) return;
      settle(field, text, { refused: isRefusal(failure) && failure });
      throw failure;
    }
  }

  return {
    has: (field: string) => field in store.get(),
    /** What waits to be sent. */
    texts,
    /** The same for a page that opens: it shows no more what was refused. */
    takeUp(): Edits {
      store.set(Object.fromEntries(waiting()));
      return texts();
    },
    /** `stored` is what the account holds, as the page shows it; only words are compared with it later. */
    type(field: string, text: string, stored?: string): void {
      const { known, refused } = store.get()[field] ?? {};
      const seen = stored === undefined ? undefined : [stored];
      store.patch({ [field]: { text, known: refused ? seen : (known ?? seen) } });
    },
    async save(decide: Decide): Promise<void> {
      await compare(decide);
      const results = await Promise.allSettled(waiting().map(saveOne));
      const failed = results.find((result) => result.status === 'rejected');
      if (failed) throw failed.reason;
      // It still stands on the page, which would seem to be saved as a whole.
      const held = Object.values(store.get()).find(({ refused }) => refused);
      if (held) throw held.refused;
    },
  };
}
