/*
 * Lays out the screen on which a photo is taken: live picture, touch layer, guides, tools,
 * shutter, close button and notices. useCamera owns the permission, the lens, the countdown and
 * the fallback to the system's camera, and this component turns its state into what is shown and
 * enabled. Flash and self-timer are local and start afresh with each mount, while the grid choice
 * is stored. A finished photo does not pass through the layout: the hook hands it straight to
 * onCapture.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { storedValue } from '@/core/data/storedValue';
import { Action } from '@/design/controls/Action';
import { useCopy } from '@/design/copy';
import { Spinner } from '@/design/states/Spinner';
import { Text } from '@/design/Text';
import { LiveCamera } from '@/platform/camera/camera';
import { hasAppSettings, openAppSettings } from '@/platform/system/openUrl';
import { Tap } from '@/platform/touch/tap';
import { PoofNotice, PoofRoundButton, TopRow, useChromeTop } from '../chrome/controls';
import { PoofToolRail } from '../chrome/PoofToolRail';
import { following, type PoofTool, poofTimeTool } from '../chrome/rail';
import { DELAYS } from './cameraRules';
import { useCamera } from './useCamera';
import { LensGestures, Level, ThirdsGrid } from './Viewfinder';

const storedGrid = storedValue('zemb.poof.grid', {
  fallback: false,
  // Any stored text other than "1" reads as off.
  parse: (text) => text === '1',
  format: (on) => (on ? '1' : '0'),
});

/**
 * The viewing time belongs to the parent, which must pass the new value back after onViewSeconds.
 * The file given to onCapture is the parent's from then on, as the hook does not delete it.
 */
interface PoofCameraProps {
  viewSeconds: number;
  onViewSeconds(seconds: number): void;
  onCapture(photo: string): void;
  onClose(): void;
}

/** Poofs are live photos: this camera is the only way to one, and there is no library. */
export function PoofCamera({ viewSeconds, onViewSeconds, onCapture, onClose }: PoofCameraProps) {
  const { copy } = useCopy();
  const camera = useCamera(onCapture);
  // `busy` covers a photo being taken or the system's camera being open; `occupied` adds a running
  // countdown. Tools and shutter are held back by the wider one.
  const { granted, live, ready, fallback, busy, occupied, view } = camera;
  const [flash, setFlash] = useState(false);
  const [delay, setDelay] = useState(0);
  const grid = storedGrid.use();
  // The flash choice outlives a flip: the front lens hides the tool and gets flash={false}, and
  // flipping back brings the earlier choice into force again.
  const hasFlash = view.facing === 'back';

  const flashTool: PoofTool = {
    id: 'flash',
    icon: flash ? 'flash' : 'flash-off-outline',
    label: copy('Flash', 'فلاش'),
    isSet: flash,
    disabled: !ready,
    run: () => setFlash(!flash),
  };
  const tools: PoofTool[] = [
    {
      id: 'flip',
      icon: 'camera-reverse-outline',
      label: copy('Flip', 'قلب'),
      disabled: !ready,
      run: camera.flip,
    },
    ...(hasFlash ? [flashTool] : []),
    poofTimeTool(viewSeconds, onViewSeconds, copy),
  ];
  // These go to the rail separately from `tools`. Neither waits for the lens, so grid and delay
  // can be set before it is ready.
  const more: PoofTool[] = [
    {
      id: 'grid',
      icon: 'grid-outline',
      label: copy('Grid', 'شبكة'),
      isSet: grid,
      run: () => storedGrid.set(!grid),
    },
    {
      id: 'delay',
      icon: 'time-outline',
      label: delay ? copy('{delay}s', '{delay} ث', { delay }) : copy('Wait', 'مؤقت'),
      accessibilityLabel: delay
        ? copy('Self-timer: {delay} seconds', 'المؤقت: {delay} ثوانٍ', { delay })
        : copy('Self-timer off', 'المؤقت متوقف'),
      arc: delay / Math.max(...DELAYS),
      // The new delay counts from the next press of the shutter. The arc is its share of the
      // longest delay: 5 seconds of 10 gives 0.5, and 0 gives an empty arc and the label for
      // "Wait".
      run: () => setDelay(following(DELAYS, delay)),
    },
  ];

  // Order matters, as later siblings lie on top. The touch layer covers the picture, and the rail,
  // shutter and close button come after it so that their taps reach them instead of the lens. The
  // guides and the middle layer let touches through.
  return (
    <View style={styles.screen}>
      {live && <LiveCamera {...view} flash={flash && hasFlash} />}
      {live && <LensGestures zoom={view.zoom} onZoom={camera.setZoom} onDoubleTap={camera.flip} />}
      {ready && grid && <ThirdsGrid />}
      {ready && <Level />}
      <View style={styles.middle}>
        {(granted === undefined || (fallback && busy)) && <Spinner size="large" color="#FFFFFF" />}
        {camera.countdown !== null && (
          <Text aria-live="assertive" size={96} weight="bold" style={styles.countdown}>
            {String(camera.countdown)}
          </Text>
        )}
      </View>
      {granted && !fallback && (
        <>
          <PoofToolRail tools={tools} more={more} disabled={occupied} />
          <Shutter
            ready={ready}
            busy={busy}
            disabled={!ready || occupied}
            onPress={() => camera.shoot(delay)}
          />
        </>
      )}
      <TopRow>
        {/* Older browsers do not tell that somebody has left the device's own camera without a photo. */}
        <PoofRoundButton
          icon="close"
          label={copy('Close', 'إغلاق')}
          disabled={busy && !fallback}
          onPress={onClose}
        />
      </TopRow>
      <Notices camera={camera} />
    </View>
  );
}

interface ShutterProps {
  ready: boolean;
  busy: boolean;
  disabled: boolean;
  onPress(): void;
}

/**
 * Dimming follows `ready` alone, so the button stays bright during a countdown although it is
 * disabled then. The disc shrinks for `busy`, when the photo is really being taken.
 */
function Shutter({ ready, busy, ...tap }: ShutterProps) {
  const { copy } = useCopy();
  // Without a safe-area inset this gives 16 + 24 = 40; with an inset of 34 it gives 58.
  const bottom = Math.max(useSafeAreaInsets().bottom, 16) + 24;
  return (
    <Tap
      {...tap}
      role="button"
      label={copy('Take photo', 'التقط صورة')}
      style={[styles.shutter, { bottom, opacity: ready ? 1 : 0.45 }]}
    >
      <View style={[styles.disc, busy && styles.pressedDisc]} />
    </Tap>
  );
}

function Notices({ camera }: { camera: ReturnType<typeof useCamera> }) {
  const { copy } = useCopy();
  // Compared with false because undefined means the permission has not been read yet, and then
  // nothing should be said about it.
  const refused = camera.granted === false;
  // A notice from the camera goes before the standing permission text, so a failure to open the
  // settings becomes visible in its place.
  const message =
    camera.notice ??
    (refused
      ? copy('Camera permission is needed to take a Poof.', 'نحتاج إذن الكاميرا لالتقاط البوف.')
      : null);
  const openSettings = () =>
    openAppSettings().catch(() => camera.setNotice(copy('Could not open the camera.', 'تعذر فتح الكاميرا.')));
  // The two buttons exclude each other. "Open camera" appears once the system's camera, which the
  // hook opens by itself on fallback, has ended without the screen being left; it is the way to
  // try again.
  return (
    <View style={[styles.notices, { top: useChromeTop() + 56 }]}>
      {message !== null && <PoofNotice message={message} />}
      {refused && hasAppSettings && (
        <Action label={copy('Open Settings', 'افتح الإعدادات')} onPress={openSettings} />
      )}
      {!refused && camera.fallback && !camera.busy && (
        <Action label={copy('Open camera', 'افتح الكاميرا')} onPress={camera.openSystemCamera} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden' },
  middle: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  countdown: { color: '#FFFFFF' },
  shutter: {
    position: 'absolute',
    alignSelf: 'center',
    width: 82,
    height: 82,
    borderRadius: 41,
    borderWidth: 5,
    borderColor: '#FFFFFF',
    alignItems: 'center',
    justifyContent: 'center',
  },
  disc: { width: 64, height: 64, borderRadius: 32, backgroundColor: '#FFFFFF' },
  pressedDisc: { transform: [{ scale: 0.875 }] },
  notices: { position: 'absolute', left: 16, right: 16, gap: 8, pointerEvents: 'box-none' },
});
