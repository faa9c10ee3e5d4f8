/*
 * Offers a newer stable release as a small pill. A hook gathers the installed build, the published
 * manifest and the stored dismissal, and holds a manifest only if its build number is higher. The
 * component shows nothing until there is such a manifest whose number differs from the dismissed
 * one. Update leads to the updates screen, and the close button stores the offered number.
 */
import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { storedValue } from '@/core/data/storedValue';
import { useCopy } from '@/design/copy';
import { Glyph } from '@/design/icons/Glyph';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { onActiveChange } from '@/platform/system/appState';
import { Tap } from '@/platform/touch/tap';
import { fetchManifest, installedInfo, type UpdateManifest } from './manifest';

/**
 * Holds one build number, not a flag, so that dismissing build 42 leaves build 43 free to show.
 */
const dismissedCode = storedValue('zemb.updatePill.dismissedCode.v1', {
  fallback: 0,
  // Text that is no number gives NaN, which becomes 0. A manifest's build number is at least 1, so
  // 0 hides nothing.
  parse: (text) => Number(text) || 0,
});

/** The stable release if it is newer than this build, as last heard: a failure changes nothing. */
function useNewerRelease() {
  const [release, setRelease] = useState<UpdateManifest | null>(null);
  useEffect(() => {
    // The state is set only after all three promises resolve, the stored dismissal among them,
    // although its value is not used here. A null manifest leaves the last release in place, while
    // one that is no newer clears it.
    const refresh = () =>
      Promise.all([installedInfo(), fetchManifest('stable'), dismissedCode.load()]).then(
        ([info, manifest]) =>
          manifest && setRelease(manifest.versionCode > info.versionCode ? manifest : null),
        () => {},
      );
    void refresh();
    // Asks again each time the app becomes active, and hands the result back to React as the
    // effect's cleanup.
    return onActiveChange((active) => active && refresh());
  }, []);
  return release;
}

/** Says on the timeline's cover that a newer app is published, until that build is dismissed. */
export function TimelineUpdatePill() {
  const router = useRouter();
  const { copy } = useCopy();
  const accent = { backgroundColor: useZuiTheme().token('accent') };
  const offer = useNewerRelease();
  const dismissed = dismissedCode.use();
  // Compares for equality: with 42 dismissed, an offer of 42 is hidden and one of 43 is shown.
  if (!offer || offer.versionCode === dismissed) return null;
  return (
    <View style={styles.pill}>
      <View style={[styles.dot, accent]} />
      <Text numberOfLines={1} size={12} weight="semibold" style={styles.text}>
        {copy('Update available · v{version}', 'تحديث جديد متوفر · {version}', {
          version: offer.versionName,
        })}
      </Text>
      <Tap
        role="button"
        label={copy('Update app', 'تحديث التطبيق')}
        onPress={() => router.push('/updates')}
        style={[styles.update, accent]}
      >
        <Text size={11} weight="bold" tone="on-accent">
          {copy('Update', 'تحديث')}
        </Text>
      </Tap>
      <Tap
        role="button"
        label={copy('Dismiss', 'إخفاء')}
        margin={8}
        onPress={() => dismissedCode.set(offer.versionCode)}
        style={styles.close}
      >
        <Glyph name="close" size={12} color="rgba(255, 255, 255, 0.75)" />
      </Tap>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 5,
    paddingLeft: 14,
    paddingRight: 8,
    borderRadius: 999,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.18)',
    backgroundColor: 'rgba(18, 19, 24, 0.72)',
  },
  dot: { width: 7, height: 7, borderRadius: 3.5 },
  text: { flex: 1, textAlign: 'left', color: '#FFFFFF' },
  update: { paddingVertical: 5, paddingHorizontal: 12, borderRadius: 999 },
  close: { width: 24, height: 24, alignItems: 'center', justifyContent: 'center' },
});
