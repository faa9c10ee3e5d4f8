/*
 * Shows the server's notices as bars at the top of the screen and sends reports of script errors.
 * Notices are loaded on mount and whenever the app becomes active, land in a store, and are turned
 * into bars together with the build number and the keys already dismissed. Tapping a bar's action
 * opens the updates page or a web address; its cross adds the bar's key to the dismissed ones.
 * Both stores live in memory, so a dismissal lasts until the app is started anew.
 */
import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ORIGIN } from '@/core/mediaUrls';
import { createStore } from '@/core/store';
import { PlainText } from '@/design/controls/PlainText';
import { onActiveChange } from '@/platform/system/appState';
import { appBuild, appVersion } from '@/platform/system/deviceInfo';
import { openUrl } from '@/platform/system/openUrl';
import { onScriptError } from '@/platform/system/scriptErrors';
import { Tap } from '@/platform/touch/tap';
import { createErrorReporter, type SentErrorReport } from './errorReport';
import { type NoticeBar, noticeBars, type PlatformNotices } from './platformNotices';
import { TopNotice } from './TopStack';

// Both outlive the banner, which goes away and comes back with every change of account.
const notices = createStore<PlatformNotices | undefined>(undefined);
const dismissed = createStore<string[]>([]);

export const reportError = createErrorReporter((report) => {
  // The version carries the build in brackets, as in "1.4.0 (16)".
  const sent: SentErrorReport = { platform: 'android', appVersion: `${appVersion} (${appBuild})`, ...report };
  const body = JSON.stringify(sent);
  const headers = { 'Content-Type': 'application/json' };
  // Goes out without cookies. A failure is swallowed, since a rejection left unhandled could
  // itself turn into an error to report.
  fetch(`${ORIGIN}/api/telemetry/errors`, { method: 'POST', credentials: 'omit', headers, body }).catch(
    () => {},
  );
});
/**
 * Belongs to the module, not the component: a banner mounted again must not register the handler a
 * second time.
 */
let reporting = false;

async function loadNotices(): Promise<void> {
  try {
    const answer = await fetch(`${ORIGIN}/api/app-update`, { headers: { Accept: 'application/json' } });
    // An answer with an error status changes nothing, just like a failed request.
    if (answer.ok) notices.set((await answer.json()) as PlatformNotices);
  } catch {
    // The last answer stays.
  }
}

/** Bars above every screen: updates, maintenance and what the server has to tell this build. */
export function PlatformBanner() {
  const router = useRouter();
  const { top } = useSafeAreaInsets();
  const bars = noticeBars(notices.use(), appBuild, dismissed.use());

  useEffect(() => {
    if (!reporting) onScriptError(reportError);
    reporting = true;
    loadNotices();
    // The returned function ends this listening on unmount; the error handler stays registered.
    return onActiveChange((active) => {
      if (active) loadNotices();
    });
  }, []);

  if (bars.length === 0) return null;
  // Whatever follows "/updates" is dropped: "/updates?x=1" opens "/updates". An address that is
  // neither this nor http(s) does nothing.
  const open = (url: string) => {
    if (url.startsWith('/updates')) router.push('/updates');
    else if (/^https?:\/\//.test(url)) openUrl(url);
  };
  // The first bar alone keeps a distance from the top, and just what the safe area lacks of 8
  // points: an inset of 0 gives 8, one of 5 gives 3, one of 24 gives 0.
  return (
    <>
      {bars.map((bar, place) => (
        <TopNotice key={bar.key} lasting above={place === 0 ? Math.max(0, 8 - top) : 0} beside={10}>
          <Bar bar={bar} onAction={open} onDismiss={() => dismissed.set((keys) => [...keys, bar.key])} />
        </TopNotice>
      ))}
    </>
  );
}

interface BarProps {
  bar: NoticeBar;
  onAction: (url: string) => void;
  onDismiss: () => void;
}

function Bar({ bar: { tone, text, lines, action, dismissable }, onAction, onDismiss }: BarProps) {
  return (
    <View role="status" style={[styles.bar, { backgroundColor: TONES[tone] }]}>
      <PlainText numberOfLines={lines} style={styles.text}>
        {text}
      </PlainText>
      {action && (
        <Tap role="button" onPress={() => onAction(action.url)} style={styles.action}>
          <PlainText style={styles.actionLabel}>{action.label}</PlainText>
        </Tap>
      )}
      {dismissable && (
        <Tap role="button" label="Dismiss" margin={8} onPress={onDismiss}>
          <PlainText style={styles.dismiss}>✕</PlainText>
        </Tap>
      )}
    </View>
  );
}

/**
 * The text on a bar is white whatever its tone, so a new colour here has to be dark enough for it.
 */
const TONES = { info: '#1d4ed8', warn: '#b45309', danger: '#b91c1c' };

const styles = StyleSheet.create({
  bar: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 12,
  },
  text: { flex: 1, color: '#ffffff', fontSize: 12, fontWeight: '600' },
  action: {
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: 999,
    backgroundColor: 'rgba(255,255,255,0.22)',
  },
  actionLabel: { color: '#ffffff', fontSize: 11, fontWeight: '700' },
  dismiss: { color: 'rgba(255,255,255,0.85)', fontSize: 13, fontWeight: 'bold' },
});
