import { useFonts } from 'expo-font';
import { useEffect } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { OfflineBanner } from '@/android/offline/OfflineBanner';
import { AndroidPushSync } from '@/core/AndroidPushSync';
import { AccountAnswersGate } from '@/core/bootstrap/AccountAnswersGate';
import { CopiedSongOffer } from '@/core/links/CopiedSongOffer';
import { Navigation } from '@/core/Navigation';
import { PlatformBanner } from '@/core/notices/PlatformBanner';
import { PostingStatusPill } from '@/core/PostingStatusPill';
import { AudioPlaybackProvider } from '@/core/playback';
import { SettingsSync } from '@/core/SettingsSync';
import { SessionProvider } from '@/core/session';
import { AppearanceProvider } from '@/design/appearance';
import { loadEmojiFont } from '@/design/emojiFont';
import { APP_FONT_FILES } from '@/design/fontFiles';
import { RemoteConfigProvider } from '@/design/publication/RemoteConfigProvider';
import { AlertHost } from '@/platform/alert';
import { neverMirrorLayout } from '@/platform/layoutDirection';

neverMirrorLayout();

export default function RootLayout() {
  const [loaded, failed] = useFonts(APP_FONT_FILES);
  const fontsSettled = loaded || failed !== null;
  useEffect(() => {
    if (fontsSettled) loadEmojiFont();
  }, [fontsSettled]);
  if (!fontsSettled) return null;

  return (
    <GestureHandlerRootView style={{ flex: 1 }}>
      <SafeAreaProvider>
        <SessionProvider>
          <RemoteConfigProvider>
            <AppearanceProvider>
              {/* The providers of messages and of live locations stand here, around the player. */}
              <AudioPlaybackProvider>
                <AndroidPushSync />
                <SettingsSync />
                <Navigation />
                <CopiedSongOffer />
                <PostingStatusPill />
                <PlatformBanner />
                <OfflineBanner />
                <AccountAnswersGate />
                <AlertHost />
              </AudioPlaybackProvider>
            </AppearanceProvider>
          </RemoteConfigProvider>
        </SessionProvider>
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}
