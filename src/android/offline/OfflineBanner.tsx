import { usePathname } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useOffline } from '@/core/connection';
import { TopNotice } from '@/core/notices/TopStack';
import { onRemoved } from '@/core/posting/postEvents';
import { useSession } from '@/core/session';
import { useDebounced } from '@/core/time/debounce';
import { startPolling } from '@/core/time/poller';
import { useCalls } from '@/core/wanted';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { endingAll } from '@/platform/event';
import { onActiveChange } from '@/platform/system/appState';
import { Tap } from '@/platform/touch/tap';
import { sendLeftovers } from './leftovers';
import { flush, onQueue, queued } from './outbox';
import type { QueuedPost } from './queuedPost';
import { WaitingPosts } from './WaitingPosts';

/** What is played on this phone alone. Nothing old shows there, and the banner would push the board from under a finger. */
const GAMES = /^\/arcade\/(solo|offline|nearby)\b/;

/** On a weak line one call fails while the next goes through, and the page would jump with each. */
const STEADY_AFTER = 1000;

const FIRST_CHECK = 3000;
const CHECK_EVERY = 15_000;

/** Says that the app is offline and how many posts wait, and sends them once it no longer is. */
export function OfflineBanner() {
  const { userId, sessionGeneration } = useSession();
  return <AccountBanner key={sessionGeneration} userId={userId} generation={sessionGeneration} />;
}

interface AccountBannerProps {
  userId: string | null;
  generation: number;
}

function AccountBanner({ userId, generation }: AccountBannerProps) {
  const { refreshSession } = useSession();
  const { copy } = useCopy();
  const offline = useOffline();
  const saysOffline = useDebounced(offline, STEADY_AFTER);
  const posts = useQueued(userId);
  const isPlaying = GAMES.test(usePathname());
  const [open, setOpen] = useState(false);

  useEffect(() => {
    if (!userId || offline) return;
    const send = () => void sendLeftovers(userId).catch(() => {});
    send();
    // What was to continue a deleted thread finds another place.
    return endingAll(
      onActiveChange((active) => active && send()),
      onRemoved(send),
    );
  }, [userId, offline]);

  // A server that answers with a failure, or a connection lost in an upload, never marks the app as offline.
  const unsent = !!userId && posts.some((post) => post.failed === undefined);
  useEffect(() => {
    if (!offline && !unsent) return;
    // A call may have found no connection only for a moment.
    let pause = offline ? FIRST_CHECK : CHECK_EVERY;
    const nextPause = () => {
      const now = pause;
      pause = Math.min(2 * pause, CHECK_EVERY);
      return now;
    };
    return startPolling(() => (offline ? refreshSession() : flush(userId!, generation)), nextPause, false);
  }, [userId, generation, offline, unsent, refreshSession]);

  const count = posts.length;
  // Or the list would open by itself for the next post that waits.
  if (open && count === 0) setOpen(false);
  if (isPlaying || (!saysOffline && count === 0)) return null;
  const lines = [
    saysOffline && copy('Offline. Showing your last update', 'ما فيه نت الحين، هذا آخر تحديث عندك'),
    count > 0 && copy('Waiting to post · {count}', 'تنتظر النشر · {count}', { count }),
  ];
  return (
    <>
      <TopNotice lasting above={4} beside={12}>
        <View role={count > 0 ? undefined : 'alert'}>
          <Tap
            role={count > 0 ? 'button' : undefined}
            disabled={count === 0}
            onPress={() => setOpen(true)}
            style={styles.capsule}
          >
            <Text aria-live="polite" numberOfLines={2} size={12} weight="bold" style={styles.text}>
              {lines.filter(Boolean).join('\n')}
            </Text>
          </Tap>
        </View>
      </TopNotice>
      {open && userId && count > 0 && (
        <WaitingPosts userId={userId} generation={generation} posts={posts} onClose={() => setOpen(false)} />
      )}
    </>
  );
}

/** The user's waiting posts, read again after every change of the queue. */
function useQueued(userId: string | null): QueuedPost[] {
  const [posts, setPosts] = useState<QueuedPost[]>([]);
  const calls = useCalls();
  useEffect(() => {
    if (!userId) return;
    const read = async () => {
      const newest = calls.begin();
      const found = await queued(userId).catch(() => null);
      if (found && newest()) setPosts(found);
    };
    void read();
    return onQueue(userId, read);
  }, [userId, calls]);
  return posts;
}

const styles = StyleSheet.create({
  capsule: {
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderRadius: 18,
    backgroundColor: 'rgba(20,20,24,0.92)',
  },
  text: { color: '#FFFFFF', textAlign: 'center' },
});
