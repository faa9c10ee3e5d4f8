import { inReadersLanguage } from '@/design/readersLanguage';
import { endingAll } from '@/platform/event';
import { dropLatePhotos } from '@/platform/media/latePhotos';
import { onItemChangedElsewhere } from '@/platform/storage/otherTabs';
import { onReturn } from '@/platform/system/appState';
import { accountGeneration, changeAccount, currentAccount } from '../account';
import { accessLost, request } from '../api';
import { removeArchives } from '../data/archives';
import { clearOffline } from '../data/offlineCache';
import { ApiError, failureKind, failureMessage, hasStatus } from '../failure';
import { clearPushOwner } from '../push/registration';
import { desktopHost } from '../shell/desktopHost';
import { createSignInCalls, type SignInState } from '../signIn/signInCalls';
import { createStore } from '../store';
import { DAY } from '../time/dates';
import { createCalls } from '../wanted';
import { createServerSignOut, endOfRemovals } from './serverSignOut';
import { createSessionRecords, fingerprint, notTakenUp, type OwedSignOut, VERIFIED } from './sessionRecords';
import { runSignOutTasks } from './signOutTasks';

/** What the server says about the cookie session; null when nobody is signed in. */
export type SessionAnswer = { user?: { id: string; email?: string; emailVerified: boolean } | null } | null;

export interface SessionIdentity {
  userId: string | null;
  /** The address of a signed-in account that is still to be verified. */
  verificationEmail: string;
}

export interface SessionState extends SignInState {
  /** False until it is known whether somebody is signed in. */
  checked: boolean;
  /** Why that could not be found out. */
  restoreError: string | null;
  userId: string | null;
  sessionGeneration: number;
}

export function sessionIdentity(answer: SessionAnswer): SessionIdentity {
  const user = answer?.user;
  if (!user?.id) return { userId: null, verificationEmail: '' };
  if (user.emailVerified === true) return { userId: user.id, verificationEmail: '' };
  return { userId: null, verificationEmail: user.email ?? '' };
}

export const checkSession = (reportAccessLost: boolean, signal?: AbortSignal) =>
  request<SessionAnswer>('/api/auth/get-session?disableCookieCache=true', { reportAccessLost, signal });

const RESTRICTED = 'ACCOUNT_RESTRICTED';

const endsSession = (error: unknown) =>
  failureKind(error) === 'signedOut' || (error instanceof ApiError && error.code === RESTRICTED);

export type Session = ReturnType<typeof createSession>;

/** Who is signed in, and the only place that changes it. */
export function createSession() {
  const store = createStore<SessionState>({
    checked: false,
    restoreError: null,
    userId: null,
    sessionGeneration: accountGeneration(),
    loading: false,
    error: null,
    needsTwoFactor: false,
    pendingEmail: '',
    verificationEmail: '',
  });
  const set = store.patch;
  const { remember, rememberedUser, owe, lastOwed, owedSignOut } = createSessionRecords();
  const server = createServerSignOut(owe);

  /** The cookie session that the user was last found in. */
  let currentSession: string | null = null;
  /** When the server last said who is signed in. With that it prolongs the sign-in, and with nothing else. */
  let confirmedAt = 0;
  const checks = createCalls();
  let signingOut = false;

  const forgetPushOwner = () => void clearPushOwner().catch(() => {});
  function forget(): void {
    remember(null);
    forgetPushOwner();
  }

  function switchTo(userId: string | null, forced = false): void {
    currentSession = fingerprint();
    // A phone's window may have closed and opened again, while the account's work went on.
    const before = currentAccount();
    if (userId === before && !forced) {
      // The last window may have signed in only after this one was there.
      set({ userId, sessionGeneration: accountGeneration() });
      return;
    }
    if (before) {
      clearOffline(before, false);
      removeArchives();
      dropLatePhotos();
      desktopHost()?.signedOut();
      forgetPushOwner();
    }
    set({ userId, sessionGeneration: changeAccount(userId) });
  }

  async function refreshSession(): Promise<void> {
    if (signingOut) return;
    let wanted = checks.begin();
    // At the start, or in a page that has slept while somebody else signed in.
    if (fingerprint() !== currentSession) {
      const remembered = await rememberedUser();
      if (!wanted()) return;
      if (remembered) {
        switchTo(remembered);
        // This check goes on for the account that it has just restored.
        wanted = checks.begin();
        set({ checked: true });
      }
    }

    try {
      const owed = await owedSignOut();
      // Not beside a sign-in: a late answer to the sign-out would take the new session's cookie away.
      if (owed && !store.get().loading) server.settle(owed).catch(() => {});
      const answer = await checkSession(false);
      confirmedAt = Date.now();
      // Another tab may have signed out since: to remember the user again would undo that.
      const isOver = (owed ?? (await owedSignOut())) !== null;
      if (!wanted()) return;
      const { userId, verificationEmail } = sessionIdentity(isOver ? null : answer);
      if (userId) remember(userId);
      else forget();
      switchTo(userId);
      set({ checked: true, restoreError: null, verificationEmail });
    } catch (error) {
      const lost = endsSession(error);
      const kept = lost ? null : (store.get().userId ?? (await rememberedUser()));
      if (!wanted()) return;
      if (lost) forget();
      goOnUnchecked(kept, error);
    }
  }

  /** Nobody knows whether the session still holds: who was signed in stays so meanwhile. */
  function goOnUnchecked(userId: string | null, error: unknown): void {
    const before = store.get();
    const formsShown = before.checked && !before.userId && !before.restoreError;
    switchTo(userId);
    // Somebody may be typing, which nothing may take away. But where the forms have just been sent, what they asked for is
    // gone, such as a code, and the notice leads on.
    if (formsShown && !userId && !before.loading) return;
    const silent = userId !== null || hasStatus(error, 401);
    set({
      checked: true,
      verificationEmail: '',
      restoreError: silent
        ? null
        : (error instanceof Error && error.message) || 'Could not check your saved session.',
    });
  }

  /** All tabs of a browser share one cookie: who signs in or out in one does so in all. */
  async function followOtherTab(): Promise<void> {
    const userId = await rememberedUser();
    if (userId === store.get().userId) return;
    const owed = userId ? null : await owedSignOut();
    if (userId || owed || fingerprint() !== currentSession) {
      checks.drop();
      // At once, and without the server: every further answer would be the next account's.
      switchTo(null);
      runSignOutTasks();
    }
    if (owed) return;
    // With nobody remembered the storage may only have been cleared: the cookie still tells who is signed in.
    await refreshSession();
  }

  /** A page that was asleep has not heard the other tabs, and a window may stay open for months. */
  function checkOnReturn(): void {
    const isOld = store.get().userId !== null && Math.abs(Date.now() - confirmedAt) > DAY;
    if (isOld || fingerprint() !== currentSession) void refreshSession();
  }

  async function act(work: () => Promise<unknown>): Promise<boolean> {
    set({ loading: true, error: null });
    try {
      await work();
      return true;
    } catch (error) {
      set({ error: failureMessage(error, 'Something went wrong. Please try again.') });
      return false;
    } finally {
      set({ loading: false });
    }
  }

  async function signedIn(): Promise<void> {
    const owed = await lastOwed();
    owe(null);
    // The last user was told that what waits here would be deleted: it must not go out at their next sign-in, such as this one.
    if (owed?.userId) clearOffline(owed.userId, true);
    await refreshSession();
    if (!currentAccount() && !fingerprint()) throw notTakenUp();
  }

  const operations = {
    refreshSession,

    ...createSignInCalls(store, {
      act,
      signOutSettled: server.settled,
      signedIn,
      refreshSession,
      dropSession: () => void server.settle({ userId: null, session: fingerprint() }).catch(() => {}),
    }),

    async signOut(): Promise<void> {
      if (signingOut) return;
      signingOut = true;
      checks.drop();
      const { userId } = store.get();
      const owed: OwedSignOut = { userId, session: fingerprint() };
      await act(async () => {
        try {
          switchTo(null, true);
          // In this order: other tabs wake up when the user is forgotten, and look for the reason.
          owe(owed);
          remember(null);
          runSignOutTasks();
          await endOfRemovals(userId);
          await server.settle(owed);
          set({ needsTwoFactor: false, pendingEmail: '', verificationEmail: '' });
        } finally {
          signingOut = false;
        }
      });
    },
  };

  return {
    store,
    operations,
    /** Starts the first check; gives the function that ends the session's work. */
    open(): () => void {
      accessLost.handler = (code, why) => {
        // A screen that is open to all may ask for what only members have, and then has to hear that.
        if (!store.get().userId) return;
        // In the language of the account that ends here.
        const reason = code === RESTRICTED && why ? inReadersLanguage(why) : null;
        checks.drop();
        forget();
        switchTo(null, true);
        if (reason) set({ error: reason });
      };
      void refreshSession();
      // The sign-in is heard to end without a window too, and the next one may be there before this one has gone.
      return endingAll(
        onItemChangedElsewhere(VERIFIED, followOtherTab),
        onReturn(checkOnReturn),
        checks.drop,
      );
    },
  };
}
