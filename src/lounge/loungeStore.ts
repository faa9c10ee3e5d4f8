import { createAction } from '@/core/actionStore';
import { request } from '@/core/api';
import { ApiError, hasStatus, isRefusal } from '@/core/failure';
import { createTries, type Tries } from '@/core/outgoing/tries';
import { createStore } from '@/core/store';
import {
  LOG_IN_FIRST,
  LOUNGE,
  type LoungeAction,
  type LoungeFeed,
  type LoungeFieldPrompt,
  type LoungePost,
  type LoungeViewer,
  type LoungeViews,
  type LoungeVote,
  type VoteValue,
} from './loungeTypes';
import { promptOf } from './shell/texts';

const MOST_ENTRIES = 80;
const STAKES = [0, 1, 3, 5, 10];

export interface LoungeScreenState {
  loggedIn: boolean;
  /** What the login prompt asks for while it stands in the command row's place. */
  loginStep: 'name' | 'password' | null;
  loginName: string;
  password: string;
  terminalShown: boolean;
  command: string;
  entries: string[];
  fieldPrompt: LoungeFieldPrompt | null;
  matrixShown: boolean;
  /** The main feed, or the open thread. */
  posts: LoungePost[];
  nextCursor?: string;
  threadId?: string;
  viewer?: LoungeViewer;
  composerOpen: boolean;
  draft: string;
  stake: number;
}

const NO_DRAFT = { composerOpen: false, draft: '', stake: 0 };

/** What ends with the lounge's login. Words that wait in the composer are still there after the next one, in their thread. */
const LOGGED_OUT = {
  loggedIn: false,
  terminalShown: true,
  posts: [],
  viewer: undefined,
  composerOpen: false,
  fieldPrompt: null,
};

const AS_NEW: LoungeScreenState = {
  ...LOGGED_OUT,
  loginStep: null,
  loginName: '',
  password: '',
  command: '',
  entries: [],
  matrixShown: false,
  draft: '',
  stake: 0,
};

/** What the lounge asks of the screen around it. */
export interface LoungeHost {
  hide(): void;
  /** Both hide the lounge first, and leave it as it is. */
  openUpdater(): void;
  openProfile(handle: string): void;
}

export const tell = <Answer>(body: LoungeAction, headers?: Record<string, string>) =>
  request<Answer>(LOUNGE, { method: 'POST', body, headers });
export const readView = <View extends keyof LoungeViews>(view: View) =>
  request<LoungeViews[View]>(`${LOUNGE}?view=${view}`);

const endsLogin = (failure: unknown) =>
  failure instanceof ApiError &&
  (failure.status === 401 || (failure.status === 403 && failure.message === LOG_IN_FIRST));

export type Lounge = ReturnType<typeof createLounge>;

/** The lounge's state and its requests, for the shell and the feed alike. Nothing of it is kept on the device. */
export function createLounge(host: LoungeHost) {
  const store = createStore(AS_NEW);
  const action = createAction();
  const { get } = store;
  const set = store.patch;
  const isBusy = () => action.store.get().busy;
  const commanded = createTries();
  /** By thread: what waits there while its writer reads elsewhere is still the one thing that they sent. */
  const composers = new Map<string | undefined, Tries>();

  function composed(): Tries {
    const { threadId } = get();
    const tries = composers.get(threadId) ?? createTries();
    composers.set(threadId, tries);
    return tries;
  }

  /** Runs every step that talks to the server, one at a time. False when it failed or another one was running. */
  async function perform(work: () => Promise<unknown>, fallback: string): Promise<boolean> {
    const onError = (message: string, failure: unknown) => {
      if (endsLogin(failure)) set(LOGGED_OUT);
      // The lounge speaks English to every reader.
      action.setError(failure instanceof ApiError ? failure.message : message);
    };
    return (await action.run(work, { fallback, onError })) === 'done';
  }

  function append(text: string, echo?: string) {
    const added = echo === undefined ? [text] : [`${promptOf(get())} ${echo}`, text];
    set({ entries: [...get().entries, ...added].slice(-MOST_ENTRIES) });
  }

  /** What is half written waits where it belongs while its writer reads elsewhere. */
  const aside = new Map<string | undefined, typeof NO_DRAFT>();

  async function readFeed(threadId?: string) {
    const feed = await request<LoungeFeed>(
      threadId ? `${LOUNGE}?id=${encodeURIComponent(threadId)}` : LOUNGE,
    );
    const posts = threadId
      ? [
          ...feed.posts.filter(({ id }) => id === threadId),
          ...feed.posts.filter(({ parentId }) => parentId === threadId).reverse(),
        ]
      : feed.posts;
    const { threadId: left, composerOpen, draft, stake } = get();
    const isElsewhere = threadId !== left;
    if (isElsewhere) aside.set(left, draft ? { composerOpen, draft, stake } : NO_DRAFT);
    set({
      ...(isElsewhere && (aside.get(threadId) ?? NO_DRAFT)),
      posts,
      threadId,
      // A cursor leads into the main feed, whose posts have no place in a thread.
      nextCursor: threadId ? undefined : feed.nextCursor,
      viewer: feed.viewer ?? get().viewer,
    });
  }

  const reread = () => readFeed(get().threadId);

  async function readOlder() {
    const older = await request<LoungeFeed>(`${LOUNGE}?before=${encodeURIComponent(get().nextCursor ?? '')}`);
    const { posts } = get();
    const fresh = older.posts.filter(({ id }) => !posts.some((held) => held.id === id));
    set({ posts: [...posts, ...fresh], nextCursor: older.nextCursor });
  }

  async function castVote(id: string, value: VoteValue) {
    const { vote } = await tell<{ vote: LoungeVote }>({ action: 'vote', id, value });
    set({ posts: get().posts.map((post) => (post.id === id ? { ...post, vote } : post)) });
  }

  async function setPinned(id: string, pinned: boolean) {
    await tell({ action: 'pin', id, pinned });
    await reread();
  }

  async function deletePost(id: string) {
    await tell({ action: 'delete', id });
    // It may be one whose answer was lost: the same words are another post from now on.
    composers.clear();
    commanded.renew();
    await (id === get().threadId ? readFeed() : reread());
  }

  const publish = (tries: Tries, body: string, parentId?: string, stake?: number) =>
    tries.run((headers) => tell({ action: 'publish', body, parentId, stake: stake || undefined }, headers));

  /** Where the line went that was submitted last. */
  let aim: string | undefined;
  function sendPublish(body: string, parentId?: string, stake?: number) {
    if (parentId !== aim) commanded.renew();
    aim = parentId;
    return publish(commanded, body, parentId, stake);
  }

  function write(draft: string) {
    if (!draft) composed().renew();
    set({ draft });
  }

  function typeCommand(command: string) {
    if (!command) commanded.renew();
    set({ command });
  }

  async function sendDraft() {
    const { draft, threadId, stake } = get();
    if (!draft.trim()) return;
    await publish(composed(), draft.trim(), threadId, threadId ? 0 : stake);
    set(NO_DRAFT);
    await reread();
  }

  const nextStake = () => set({ stake: STAKES[(STAKES.indexOf(get().stake) + 1) % STAKES.length] });

  function openLogin() {
    action.setError(null);
    set({ loginStep: 'name', loginName: '', password: '' });
  }

  function closeLogin() {
    action.setError(null);
    set({ loginStep: null, password: '' });
  }

  function submitName() {
    const name = get().loginName.trim();
    if (!name) return;
    append(`zemb login: ${name}`);
    set({ loginStep: 'password' });
  }

  async function login() {
    const username = get().loginName.trim();
    const { password } = get();
    if (!username || !password) return;
    set({ password: '' });
    await perform(async () => {
      try {
        await tell({ action: 'login', username, password });
      } catch (failure) {
        // Without a connection nobody has looked at the password.
        if (hasStatus(failure, 403)) {
          append('Login incorrect');
          set({ loginStep: 'name', loginName: '' });
        }
        throw failure;
      }
      set({ loginStep: null, loggedIn: true, terminalShown: false });
      const { draft, threadId } = get();
      await readFeed(draft ? threadId : undefined);
    }, 'Login failed.');
  }

  /** Nothing else closes the lounge, so it leads out without a connection too. */
  async function exit() {
    const logOut = () =>
      request(LOUNGE, { method: 'DELETE' }).catch((failure) => {
        if (isRefusal(failure)) throw failure;
      });
    if (get().loggedIn && !(await perform(logOut, 'Could not exit. Try again.'))) return;
    action.setError(null);
    composers.clear();
    aside.clear();
    store.set(AS_NEW);
    host.hide();
  }

  /** Undoes one step. It never closes the lounge: the way out is "exit". */
  function back() {
    const { matrixShown, fieldPrompt, loginStep } = get();
    if (isBusy()) return;
    if (matrixShown) set({ matrixShown: false });
    else if (fieldPrompt) set({ fieldPrompt: null });
    else if (loginStep) closeLogin();
    else set({ terminalShown: true });
  }

  return {
    host,
    get,
    set,
    useState: store.use,
    useStep: action.store.use,
    step: action.store.get,
    perform,
    append,
    readFeed,
    reread,
    readOlder,
    castVote,
    setPinned,
    deletePost,
    sendPublish,
    write,
    typeCommand,
    sendDraft,
    nextStake,
    openLogin,
    closeLogin,
    submitName,
    login,
    exit,
    back,
  };
}
