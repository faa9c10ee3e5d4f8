import { useEffect } from 'react';
import { OfflineBanner } from '@/android/offline/OfflineBanner';
import { readAfter } from '@/core/api';
import { AudioPlaybackProvider } from '@/core/audio/playback';
import { AccountAnswersGate } from '@/core/bootstrap/AccountAnswersGate';
import { CopiedSongOffer } from '@/core/links/CopiedSongOffer';
import { NewsWatch } from '@/core/news/NewsWatch';
import { PlatformBanner } from '@/core/notices/PlatformBanner';
import { BelowNotices, TopStack } from '@/core/notices/TopStack';
import { PostingStatusPill } from '@/core/posting/PostingStatusPill';
import { SettingsSync } from '@/core/preferences/SettingsSync';
import { SessionProvider } from '@/core/session';
import { createSessionRecords } from '@/core/session/sessionRecords';
import { AfterFirstFrame, firstFrame } from '@/core/shell/firstFrame';
import { useLastingRoot } from '@/core/shell/lastingRoot';
import { Navigation } from '@/core/shell/Navigation';
import { AppFailure, ScreenFailure } from '@/core/shell/ScreenFailure';
import { useShallowStack } from '@/core/shell/shallowStack';
import { useSingleOpening } from '@/core/shell/singleOpening';
import { createStore } from '@/core/store';
import { AppearanceProvider, prepareText } from '@/design/appearance';
import { fontsNamed } from '@/design/appFonts';
import { AlertHost, refuseQuestions } from '@/design/controls/alert';
import { loadEmojiFont } from '@/design/emojiFont';
import { RemoteConfigProvider } from '@/design/publication/RemoteConfigProvider';
import { AndroidPushSync } from '@/inbox/AndroidPushSync';
import { KeptChats, LiveLocationProvider } from '@/messages/live/door';
import { MessagesProvider } from '@/messages/state/messages';
import { KeyboardRoot } from '@/platform/keys/keyboard';
import { followTimeZone } from '@/platform/system/timeZone';
import { neverMirrorLayout } from '@/platform/text/layoutDirection';
import { GestureRoot } from '@/platform/touch/GestureRoot';
import { preparePhoneWindow } from '@/platform/window/phoneWindow';
import { readFeedAhead } from '@/timeline/feed/keptFeed';

export const ErrorBoundary = AppFailure;
export const unstable_settings = { screenErrorBoundary: ScreenFailure };

preparePhoneWindow();
neverMirrorLayout();
followTimeZone();
createSessionRecords()
  .rememberedUser()
  .then((user) => {
    if (user === null) return;
    readFeedAhead(user);
    // The server is asked after the first frame, which shows what is kept.
    readAfter(firstFrame);
  });
const fontsSettled = createStore(false);
fontsNamed.then(() => {
  fontsSettled.set(true);
  prepareText();
  loadEmojiFont();
});

export default function RootLayout() {
  useLastingRoot();
  useShallowStack();
  useSingleOpening();
  useEffect(() => refuseQuestions, []);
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
