/*
 * Chooses from the session which screens can be opened. Until the first check has ended a blank
 * loading view is shown, and a restore error gives a notice with a retry. After that the Stack
 * opens either the signed-out or the signed-in routes, with the updates screen open to both, and
 * GuardLanding moves the router to a start screen when the sign-in state changes.
 */
import { Stack, usePathname, useRouter } from 'expo-router';
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { useZuiTheme } from '@/design/theme';
import { desktopHost } from './desktopHost';
import { PrivateReminder } from './PrivateReminder';
import { useSession } from './session';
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

const overlay = { presentation: 'transparentModal', animation: 'fade' } as const;
/**
 * A route without an entry gets undefined options and keeps the screenOptions of the Stack. The
 * composer's transparent contentStyle overrides the background colour set there.
 */
const presentation: Record<string, object> = {
  'profile-card/[handle]': overlay,
  composer: { ...overlay, contentStyle: { backgroundColor: 'transparent' } },
};

const screens = (names: string[]) =>
  names.map((name) => <Stack.Screen key={name} name={name} options={presentation[name]} />);

/** The guarded stack, with what stands in its place until the first sign-in check has ended. */
export function Navigation() {
  const { checked, restoreError, refreshSession, userId, sessionGeneration } = useSession();
  const { token } = useZuiTheme();
  // A ref keeps only the value of the first render, so this stays the path at the start although
  // usePathname runs on each render.
  const openedAt = useRef(usePathname());

  useEffect(() => {
    // Runs when the check has ended, also if it ended with an error, and does nothing where
    // desktopHost returns no host.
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
      <Stack screenOptions={{ headerShown: false, contentStyle: { backgroundColor: token('bg') } }}>
        <Stack.Screen name="updates" />
        <Stack.Protected guard={userId === null}>{screens(SIGNED_OUT)}</Stack.Protected>
        <Stack.Protected guard={userId !== null}>{screens(SIGNED_IN)}</Stack.Protected>
      </Stack>
      <GuardLanding signedIn={userId !== null} openedAt={openedAt.current} />
      {userId !== null && <PrivateReminder key={sessionGeneration} userId={userId} />}
    </WebHandoff>
  );
}

/**
 * When a group of routes closes, the router falls back on the first open one, which is the updater. Unless that
 * was asked for, the start screen of the group that opened takes its place, with nothing of the old group left to
 * go back to.
 */
function GuardLanding({ signedIn, openedAt }: { signedIn: boolean; openedAt: string }) {
  const router = useRouter();
  const path = usePathname();
  // Null until the effect has run once, then the sign-in state it last dealt with.
  const landed = useRef<boolean | null>(null);

  useEffect(() => {
    // The path is a dependency, so ordinary navigation runs the effect too. Without this line each
    // move would send the user back to the start screen.
    if (landed.current === signedIn) return;
    const first = landed.current === null;
    landed.current = signedIn;
    // The first run corrects only a fall to the updater. Opened at "/inbox" and still there, it
    // returns here; opened at "/inbox" but now at "/updates", it goes on to "/" or "/auth".
    if (first && (path !== '/updates' || openedAt === '/updates')) return;
    // Has to come before the replacement, which swaps only the current screen and would leave
    // those beneath it in the history.
    if (router.canDismiss()) router.dismissAll();
    router.replace(signedIn ? '/' : '/auth');
  }, [signedIn, openedAt, path, router]);
  return null;
}
