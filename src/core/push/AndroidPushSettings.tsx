/*
 * Shows one user's notification settings, drawn wholly from the store of a push panel. Mounting
 * and each return of the app to the foreground run the panel's check; the buttons call its other
 * methods, and what these patch into the store comes back through the hook as the next render.
 * Unmounting closes the panel, which ends what it shows but not a connection that is still being
 * set up.
 */
import { useEffect, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSession } from '@/core/session';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { endingAll } from '@/platform/event';
import { onActiveChange } from '@/platform/system/appState';
import { apiLevel } from '@/platform/system/deviceInfo';
import { hasAppSettings } from '@/platform/system/openUrl';
import { createPushPanel } from './pushPanel';

/** From this system on an app that was ended may keep up its connection again only if it is exempt. */
const HELD_BACK_SINCE = 34;

/** The head of the notification settings: the connection that brings notifications while the app is closed. */
export function AndroidPushSettings() {
  const { userId } = useSession();
  const { copy } = useCopy();
  // The panel belongs to one user. Another userId makes a new one with fresh state, and the effect
  // below closes the old one and checks the new.
  const panel = useMemo(() => createPushPanel(userId), [userId]);
  const { origin, status, isFresh, busy, message } = panel.store.use();

  // The check on becoming active matters because permissions are changed in the system's settings,
  // outside the app.
  useEffect(() => {
    void panel.check();
    return endingAll(
      onActiveChange((active) => void (active && panel.check())),
      panel.close,
    );
  }, [panel]);

  // Until the first check ends, origin is still empty, so isFresh keeps the button in place,
  // disabled by busy. After that an empty origin means there is nothing to enable.
  const offersPush = !!origin || isFresh;
  // A silenced connection counts here too: it is on, yet unseen, so it gets both the button to
  // enable and the one to turn off.
  const isUnheard = status === 'idle' || status === 'silenced';
  // Without app settings to open, the page takes itself to be in a browser. That text then also
  // stays under the enabled notice, since the limit holds there as well.
  const promise = hasAppSettings
    ? 'Enable notifications to keep your Inbox connected when Zemb is closed.'
    : copy(
        'A browser shows notifications only while Zemb is open in it.',
        'المتصفح ما يعرض الإشعارات إلا وزمب مفتوح فيه.',
      );
  return (
    <View style={styles.panel}>
      {!!message && <Notice message={message} />}
      {status === 'enabled' && <Notice message="Inbox notifications are enabled." />}
      {status === 'waiting' && <Notice message="Connecting notifications…" />}
      {isUnheard && !message && (
        // It keeps its place during a check, or everything below would jump under the finger.
        <View aria-hidden={busy} style={busy && styles.unseen}>
          <Notice message={offersPush ? promise : 'Android push is unavailable for this account.'} />
        </View>
      )}
      {isUnheard && offersPush && (
        <Action label="Enable notifications" disabled={busy} onPress={panel.enable} />
      )}
      {status === 'enabled' && !hasAppSettings && <Notice message={promise} />}
      {status === 'enabled' && hasAppSettings && (
        <>
          <Notice message="Zemb keeps a notification connection running in the background." />
          {apiLevel >= HELD_BACK_SINCE && (
            <Notice
              message={copy(
                'Unless Zemb is exempt from battery optimization, Android may end it, and notifications come late or stop until you open it again.',
                'إذا ما استثنيت زمب من تحسين البطارية، ممكن يقفله أندرويد وتتأخر الإشعارات أو توقف لين تفتحه من جديد.',
              )}
            />
          )}
          <Action quiet label="Allow background delivery" onPress={panel.allowBackground} />
        </>
      )}
      {(status === 'enabled' || status === 'silenced') && (
        <Action quiet label="Turn off notifications" disabled={busy} onPress={panel.turnOff} />
      )}
      <Action quiet label="Refresh connection" disabled={busy} onPress={panel.check} />
      <Action quiet label="Android notification permissions" onPress={panel.openPermissions} />
    </View>
  );
}

const styles = StyleSheet.create({ panel: { gap: 12 }, unseen: { opacity: 0 } });
