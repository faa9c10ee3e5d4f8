/*
 * Looks for a song link in newly copied text when an account is ready and whenever the app becomes
 * active or gains focus, then offers to share it. The effect reads and stores the offer together
 * with its account; the render decides whether it may be seen now. It goes away after 15 seconds,
 * or when the person shares or dismisses it.
 */
import { usePathname, useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { accountScope } from '@/core/account';
import { useSession } from '@/core/session';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme, zuiShadow } from '@/design/theme';
import { isActive, onActiveChange, onFocusChange } from '@/platform/system/appState';
import { Tap } from '@/platform/touch/tap';
import { ZembNative } from '@/platform/zembNative';
import { useLatest } from '../latest';
import { TopNotice } from '../notices/TopStack';
import { useAfter } from '../time/debounce';
import { extractMusicUrl } from './musicLinks';

const SHOWN_MS = 15_000;
/**
 * On these routes nothing is read, and an offer that already stands is hidden.
 */
const QUIET_ROUTES = ['/composer', '/share'];

/** Offers to share a song whose link was copied in another app. */
export function CopiedSongOffer() {
  const { checked, restoreError, userId } = useSession();
  // Null until the session is checked and restored without an error, which keeps the effect from
  // reading at all.
  const owner = checked && !restoreError ? userId : null;
  const quiet = QUIET_ROUTES.includes(usePathname());
  // Keeps the same identity while the route changes. With `quiet` itself as a dependency, the
  // effect would start over and read again whenever it flips.
  const isQuiet = useLatest(() => quiet);
  const [offer, setOffer] = useState<{ url: string; owner: string }>();

  useEffect(() => {
    const scope = owner && accountScope(owner);
    if (!scope) return;
    let watching = true;
    const mayRead = () => watching && !scope.signal.aborted && !isQuiet() && isActive();
    const read = async () => {
      if (!mayRead()) return;
      const text = await ZembNative.takeNewClipboardText().catch(() => null);
      // Asked a second time because the app, the route or the account may have changed while the
      // text was on its way.
      const url = text && mayRead() && extractMusicUrl(text, true);
      if (url) setOffer({ url, owner });
    };
    // The listeners tell only of later changes, so the state at the start needs a read of its own.
    read();
    const stops = [onActiveChange(read), onFocusChange((focused) => focused && read())];
    return () => {
      // Stops a read that is still waiting from setting an offer after the cleanup.
      watching = false;
      for (const stop of stops) stop();
    };
  }, [owner, isQuiet]);

  useAfter(offer, offer ? SHOWN_MS : null, () => setOffer(undefined));

  // The state outlives a change of account, so an offer found for one is not shown to the next. On
  // a quiet route it is only hidden and may show again afterwards.
  if (!offer || offer.owner !== owner || quiet) return null;
  return <OfferPill url={offer.url} onClose={() => setOffer(undefined)} />;
}

function OfferPill({ url, onClose }: { url: string; onClose: () => void }) {
  const router = useRouter();
  const { ar, copy } = useCopy();
  const { token } = useZuiTheme();
  const share = () => {
    // Closed first: `/share` merely hides the offer, which could otherwise be back on return
    // within its 15 seconds.
    onClose();
    router.push({ pathname: '/share', params: { url } });
  };
  return (
    <TopNotice above={8} beside={12}>
      <View
        style={[
          styles.pill,
          zuiShadow('rgba(0,0,0,0.18)', 6, 18),
          {
            flexDirection: ar ? 'row-reverse' : 'row',
            backgroundColor: token('bg2'),
            borderColor: token('border'),
          },
        ]}
      >
        <Icon name="musical-note" size={18} color={token('accent-ink')} />
        <Text accessibilityLiveRegion="polite" size={14} weight="semibold" tone="fg" style={styles.text}>
          {copy('Song link copied', 'انتسخ رابط أغنية')}
        </Text>
        <Tap role="button" onPress={share} style={styles.share}>
          <Text size={14} weight="bold" tone="accent">
            {copy('Share it', 'شاركها')}
          </Text>
        </Tap>
        <Tap role="button" label={copy('Dismiss', 'إخفاء')} onPress={onClose} style={styles.close}>
          <Icon name="close" size={18} color={token('fg2')} />
        </Tap>
      </View>
    </TopNotice>
  );
}

/**
 * The text takes the room that the two buttons leave, and the pill may grow beyond 48 when the
 * words need more lines.
 */
const styles = StyleSheet.create({
  pill: {
    alignItems: 'center',
    gap: 10,
    width: '100%',
    maxWidth: 440,
    minHeight: 48,
    paddingHorizontal: 14,
    borderRadius: 24,
    borderWidth: 1,
  },
  text: { flex: 1 },
  share: { minHeight: 40, justifyContent: 'center' },
  close: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
