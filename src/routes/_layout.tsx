import { useFonts } from 'expo-font';
import { useEffect } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Navigation } from '@/core/Navigation';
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
              <Navigation />
              <AlertHost />
            </AppearanceProvider>
          </RemoteConfigProvider>
        </SessionProvider>
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}
