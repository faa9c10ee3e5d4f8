import { Stack, useRouter, useSegments } from 'expo-router';
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { PrivateReminder } from '@/core/notices/PrivateReminder';
import { useSession } from '@/core/session';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { useZuiTheme } from '@/design/theme';
import { useBackButton } from '@/platform/keys/backButton';
import { broughtBack } from './broughtBack';
import { ClosedLink } from './ClosedLink';
import { desktopHost } from './desktopHost';
import { loadAwaitedEntry, takeAwaitedEntry } from './EntryRedirect';
import { WebHandoff } from './WebHandoff';

const SIGNED_OUT = ['auth', 'signup'];
const SIGNED_IN = [
  'index',
  'inbox',
  'post/[id]',
  'profile/[handle]',
  'profile-card/[handle]',
  'profile-section/[handle]/[section]',
  'settings/index',
  'settings/[section]',
  'page/[slug]',
  'support',
  'support/[id]',
  'friends',
  'discover',
  'lists',
  'leaderboard',
  'wrapped',
  'tour',
  'status/index',
  'status/[id]',
  'messages',
  'chat/[id]',
  'arcade/index',
  'arcade/table/[id]',
  'arcade/offline/[game]',
  'arcade/nearby',
  'title/[kind]/[id]',
  'share',
  'composer',
];

const overlay = {
  presentation: 'transparentModal',
  animation: 'fade',
  contentStyle: { backgroundColor: 'transparent' },
} as const;
const presentation: Record<string, object> = {
  'profile-card/[handle]': overlay,
  composer: overlay,
};

const screens = (names: string[]) =>
  names.map((name) => <Stack.Screen key={name} name={name} options={presentation[name]} />);

/** The guarded stack, with what stands in its place until the first sign-in check has ended. */
export function Navigation() {
  const { checked, restoreError, refreshSession, userId, sessionGeneration } = useSession();
  const { token } = useZuiTheme();

  useEffect(() => {
    if (checked) desktopHost()?.ready();
  }, [checked]);

  if (!checked) return <Loading kind="blank" />;
  if (restoreError) {
    return (
      <View style={{ flex: 1, justifyContent: 'center', backgroundColor: token('bg') }}>
        <Notice message={restoreError} retry={refreshSession} />
      </View>
    );
  }
  return (
    <WebHandoff signedIn={userId !== null}>
      <WayHome start={userId === null ? '/auth' : '/'} />
      <Stack screenOptions={{ headerShown: false, contentStyle: { backgroundColor: token('bg') } }}>
        {/* The first open route is what the router falls back on when a group closes: this one leads on. */}
        <Stack.Screen name="+not-found" />
        <Stack.Screen name="updates" />
        <Stack.Protected guard={userId === null}>{screens(SIGNED_OUT)}</Stack.Protected>
        <Stack.Protected guard={userId !== null}>{screens(SIGNED_IN)}</Stack.Protected>
      </Stack>
      <GuardLanding userId={userId} />
      <ClosedLink userId={userId} />
      {userId !== null && <PrivateReminder key={sessionGeneration} userId={userId} />}
    </WebHandoff>
  );
}

/**
 * Below the screen that the app was brought back to lies none: the back button would close the app there, and again after
 * each opening. It listens before any screen does, and so hears the button last.
 */
function WayHome({ start }: { start: '/' | '/auth' }) {
  const router = useRouter();
  const isStart = `/${useSegments().join('/')}` === start;
  const isBroughtBack = broughtBack.use();
  useBackButton(() => {
    if (router.canGoBack()) return false;
    router.replace(start);
    return true;
  }, isBroughtBack && !isStart);
  return null;
}

/**
 * After a sign-in or sign-out the start screen shows, with nothing of the other group left to go back to. Once it
 * does, what a link asked for before the sign-in opens over it.
 */
function GuardLanding({ userId }: { userId: string | null }) {
  const signedIn = userId !== null;
  const router = useRouter();
  // The address is that of the start screen already while the way there still leads over another route.
  const isStart = useSegments().join() === '';
  const landed = useRef(signedIn);

  useEffect(() => {
    if (landed.current === signedIn) return;
    landed.current = signedIn;
    if (router.canDismiss()) router.dismissAll();
    router.replace(signedIn ? '/' : '/auth');
  }, [signedIn, router]);

  useEffect(() => {
    if (!userId) return loadAwaitedEntry();
    if (!isStart) return;
    // A turn later: the browser's history holds the start screen by then, and Back leads there.
    const turn = setTimeout(() => {
      const entry = takeAwaitedEntry(userId);
      if (entry) router.push(entry);
    });
    return () => clearTimeout(turn);
  }, [userId, isStart, router]);
  return null;
}
