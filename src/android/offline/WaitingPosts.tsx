/*
 * Draws a card with an entry for each queued post, in the order given, and turns taps into work on
 * the queue. A post without `failed` can only be deleted; a refused one can also be tried again,
 * and edited if it still has its `part`. The component keeps no copy of the list: `posts` comes
 * from the parent, while `retry` and `discard` change the stored records.
 */
import { useRouter } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { PostDraft } from '@/composer/draft/postDraft';
import { seedComposer } from '@/composer/seed';
import { ask } from '@/design/controls/alert';
import { Cover } from '@/design/controls/Cover';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Rows } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { giveUp } from './givingUp';
import { discard, retry } from './outbox';
import type { QueuedPost } from './queuedPost';

export interface WaitingPostsProps {
  userId: string;
  /**
   * Handed on to `retry` and `discard`, which do nothing once the account has another generation.
   */
  generation: number;
  posts: QueuedPost[];
  onClose: () => void;
}

/** The list of posts that wait for a connection, or that the server refused. */
export function WaitingPosts({ userId, generation, posts, onClose }: WaitingPostsProps) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const router = useRouter();

  // Spreads `part` first, so the files named by the queued record win over those in the draft. The
  // record itself stays in the queue here.
  function edit({ body, photos = [], voice }: QueuedPost, part: PostDraft) {
    onClose();
    // Seeded before the route is pushed, so that the draft is there when the composer opens.
    seedComposer({ part: { ...part, photos, voice: voice ?? null } });
    // Not every body has this field; without it the route gets `undefined`.
    const continues = 'continuesPostId' in body ? body.continuesPostId : undefined;
    router.push({ pathname: '/composer', params: { kind: part.kind, continues } });
  }

  async function remove({ id, preview }: QueuedPost) {
    const agreed = await ask({
      title: copy('Delete this post?', 'تحذف هالمنشور؟'),
      message: copy('This cannot be undone.', 'ما تقدر تتراجع بعدها.'),
      yes: copy('Delete', 'حذف'),
      no: copy('Cancel', 'إلغاء'),
      destructive: true,
    });
    if (!agreed) return;
    // The record goes first: `sendWaiting` looks for it again after the uploads, so a post whose
    // photos are still going up is not published.
    await discard(userId, id, generation);
    // An earlier try may have arrived without an answer, so the server is told the key as well. If
    // the post is out, `giveUp` asks a second question, with `preview` as its words if the server
    // sends none.
    await giveUp(userId, id, preview);
  }

  return (
    <Cover
      form="card"
      label={copy('Waiting to post', 'تنتظر النشر')}
      beside={copy('Close', 'إغلاق')}
      dim={0.5}
      margin={20}
      onClose={onClose}
      style={[styles.sheet, { backgroundColor: theme.token('bg') }]}
    >
      <Text role="heading" size={16} weight="bold" tone="fg">
        {copy('Waiting to post', 'تنتظر النشر')}
      </Text>
      <ScrollView>
        {/* One that goes out meanwhile brings the next one's buttons under the finger. */}
        <Rows>
          {posts.map((post, place) => (
            <View
              key={post.id}
              style={[styles.entry, place > 0 && styles.ruled, { borderColor: theme.token('border') }]}
            >
              <Text numberOfLines={3} size={14} tone="fg">
                {post.preview || copy('Photo or voice note', 'صورة أو تسجيل صوتي')}
              </Text>
              {post.failed !== undefined && (
                <Text translate size={12} style={styles.failure}>
                  {post.failed}
                </Text>
              )}
              <View style={styles.buttons}>
                {post.failed !== undefined && (
                  <TextButton
                    label={copy('Try again', 'حاول مرة ثانية')}
                    onPress={() => retry(userId, post, generation).catch(() => {})}
                  />
                )}
                {post.failed !== undefined && post.part && (
                  <TextButton label={copy('Edit', 'تعديل')} onPress={() => edit(post, post.part!)} />
                )}
                <TextButton label={copy('Delete', 'احذف')} onPress={() => remove(post)} />
              </View>
            </View>
          ))}
        </Rows>
      </ScrollView>
    </Cover>
  );
}

function TextButton({ label, onPress }: { label: string; onPress: () => unknown }) {
  return (
    <Tap role="button" onPress={onPress} style={styles.button}>
      <Text size={13} weight="bold" tone="accent">
        {label}
      </Text>
    </Tap>
  );
}

/**
 * `ruled` applies from the second entry on, so three posts have two lines between them. Past
 * `maxHeight` the list scrolls.
 */
const styles = StyleSheet.create({
  sheet: { width: '100%', maxHeight: '80%', gap: 8, padding: 18, borderRadius: 18 },
  entry: { paddingVertical: 10, gap: 4 },
  ruled: { borderTopWidth: StyleSheet.hairlineWidth },
  failure: { color: '#E5484D' },
  buttons: { flexDirection: 'row', gap: 18 },
  button: { minHeight: 40, justifyContent: 'center' },
});
