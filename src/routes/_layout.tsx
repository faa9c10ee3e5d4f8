/*
 * Starts the app's shared work as the module loads, then draws the root around which the routes
 * live. The two halves meet in fontsSettled: the font promise sets it, and RootLayout returns null
 * until then. The providers enclose the navigation as well as the banners and sync components, so
 * these share one session, one appearance and one message state. What sits inside AfterFirstFrame
 * is kept apart from Navigation, which does not wait for it.
 */
import { useEffect } from 'react';
import { OfflineBanner } from '@/android/offline/OfflineBanner';
import { AudioPlaybackProvider } from '@/core/audio/playback';
import { AccountAnswersGate } from '@/core/bootstrap/AccountAnswersGate';
import { CopiedSongOffer } from '@/core/links/CopiedSongOffer';
import { NewsWatch } from '@/core/news/NewsWatch';
import { PlatformBanner } from '@/core/notices/PlatformBanner';
import { BelowNotices, TopStack } from '@/core/notices/TopStack';
import { PostingStatusPill } from '@/core/posting/PostingStatusPill';
import { SettingsSync } from '@/core/preferences/SettingsSync';
import { SessionProvider } from '@/core/session';
import { AfterFirstFrame } from '@/core/shell/firstFrame';
import { useLastingRoot } from '@/core/shell/lastingRoot';
import { Navigation } from '@/core/shell/Navigation';
import { AppFailure, ScreenFailure } from '@/core/shell/ScreenFailure';
import { useShallowStack } from '@/core/shell/shallowStack';
import { useSingleOpening } from '@/core/shell/singleOpening';
import { createStore } from '@/core/store';
import { AppearanceProvider, prepareText } from '@/design/appearance';
import { AlertHost, refuseQuestions } from '@/design/controls/alert';
import { loadEmojiFont } from '@/design/emojiFont';
import { APP_FONT_FILES } from '@/design/fontFiles';
import { RemoteConfigProvider } from '@/design/publication/RemoteConfigProvider';
import { restoreDesign } from '@/design/publication/refresh';
import { AndroidPushSync } from '@/inbox/AndroidPushSync';
import { KeptChats, LiveLocationProvider } from '@/messages/live/door';
import { MessagesProvider } from '@/messages/state/messages';
import { KeyboardRoot } from '@/platform/keys/keyboard';
import { followTimeZone } from '@/platform/system/timeZone';
import { loadFonts } from '@/platform/text/fontLoading';
import { neverMirrorLayout } from '@/platform/text/layoutDirection';
import { GestureRoot } from '@/platform/touch/GestureRoot';
import { preparePhoneWindow } from '@/platform/window/phoneWindow';
import { readFeedAhead } from '@/timeline/feed/keptFeed';

/**
 * Expo Router finds this export by its name and draws it when the layout throws, so it can't be
 * renamed freely.
 */
export const ErrorBoundary = AppFailure;
export const unstable_settings = { screenErrorBoundary: ScreenFailure };

// These calls stand outside the component, so they run once when the module is loaded and not
// again with a render.
preparePhoneWindow();
neverMirrorLayout();
followTimeZone();
// Neither this nor the feed read is awaited here: the fonts alone hold back the first drawing.
restoreDesign();
readFeedAhead();
/**
 * It turns true once and is not set back. The catch stands before the then, so a failed font load
 * releases the app just as a successful one does.
 */
const fontsSettled = createStore(false);
// A font that fails to load leaves its texts to the system's font.
loadFonts(APP_FONT_FILES)
  .catch(() => {})
  .then(() => {
    // Set first, so that the app's drawing does not depend on the text preparation or the emoji
    // font below.
    fontsSettled.set(true);
    // The browser fetches the reader's font while the router is being set up.
    prepareText();
    // Its result is not awaited, and fontsSettled is already true by now, so the app can be drawn
    // before this font is there.
    loadEmojiFont();
  });

export default function RootLayout() {
  useLastingRoot();
  useShallowStack();
  useSingleOpening();
  // The effect does nothing on mounting. It hands refuseQuestions to React as the cleanup, which
  // runs when the root is unmounted.
  useEffect(() => refuseQuestions, []);
  // Stands after the other hooks, because React needs the same hooks in the same order in each
  // render. Until the fonts have settled no provider is mounted either, so effects inside them
  // start later than the calls at the top of the module.
  if (!fontsSettled.use()) return null;

  return (
    <GestureRoot>
      <KeyboardRoot>
        <SessionProvider>
          <RemoteConfigProvider>
            <AppearanceProvider>
              <MessagesProvider>
                <LiveLocationProvider>
                  <AudioPlaybackProvider>
                    <BelowNotices>
                      <Navigation />
                    </BelowNotices>
                    <AfterFirstFrame>
                      <AndroidPushSync />
                      <SettingsSync />
                      <NewsWatch />
                      <KeptChats />
                      <TopStack>
                        <OfflineBanner />
                        <PlatformBanner />
                        <PostingStatusPill />
                        <CopiedSongOffer />
                      </TopStack>
                      <AccountAnswersGate />
                    </AfterFirstFrame>
                    <AlertHost />
                  </AudioPlaybackProvider>
                </LiveLocationProvider>
              </MessagesProvider>
            </AppearanceProvider>
          </RemoteConfigProvider>
        </SessionProvider>
      </KeyboardRoot>
    </GestureRoot>
  );
}
