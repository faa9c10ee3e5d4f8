/*
 * Shows a shared song with a caption field and audience chips, and either posts it at once or
 * passes it on to the full composer. The card has no form state of its own: caption and audience
 * live in the single part of a composer store, which `useSongPost` creates along with the keeper
 * of its draft. Every way out settles that draft before it navigates, because the cleanup on
 * unmount saves once more unless the draft was dropped. Posting runs through `unsent.send`, and
 * its outcome goes to the status pill and, on failure, to the notice on the card.
 */
import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAction } from '@/core/action';
import { playPostShared } from '@/core/audio/sounds';
import { useFeatureFlags } from '@/core/data/features';
import { useRemote } from '@/core/data/remote';
import { failureMessage } from '@/core/failure';
import { sendingKey } from '@/core/outgoing/key';
import { announcePosted } from '@/core/posting/postEvents';
import { postingStatus } from '@/core/posting/postingStatus';
import { useSession } from '@/core/session';
import { useGoBack } from '@/core/shell/goBack';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { PillRow } from '@/media/PillRow';
import { SongArtworkPreview } from '@/media/SongPreview';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { Tap } from '@/platform/touch/tap';
import type { PostAudience } from '@/timeline/post';
import { AUDIENCE_PRESENTATION } from '../audience/audiences';
import type { ComposeConfig, PostDraft } from '../draft/postDraft';
import { createComposer } from '../screen/composerStore';
import { isKeptPrivate, specialAudiences, type Terms } from '../screen/offers';
import { seedComposer } from '../seed';
import { createUnsentPost } from '../send/unsentPost';
import { SongCover } from '../slots/SongCover';
import { songSelection } from './shareResolution';
import { PROVIDER_LABELS, type SharedMedia } from './shareTypes';

function SongBox({ media }: { media: SharedMedia }) {
  const theme = useZuiTheme();
  // A song without an artist gets an empty subtitle, which hides its line here and still gives the
  // preview a string.
  const { id, title, subtitle = '', artworkUrl, provider } = media;
  const service = provider && PROVIDER_LABELS[provider];
  return (
    <View style={[styles.song, { backgroundColor: theme.token('bg2'), borderColor: theme.token('border') }]}>
      <SongCover song={songSelection(media)} size={64} />
      <View style={styles.songTexts}>
        {!!service && (
          <View style={[styles.service, { backgroundColor: theme.alpha('accent', 0.14) }]}>
            <Text size={11} weight="bold" tone="accent">
              {service}
            </Text>
          </View>
        )}
        <Text size={17} weight="bold" tone="fg" numberOfLines={2} style={styles.line}>
          {title}
        </Text>
        {!!subtitle && (
          <Text size={14} tone="quiet" numberOfLines={1} style={styles.line}>
            {subtitle}
          </Text>
        )}
      </View>
      <SongArtworkPreview
        id={`quick-share-${id}`}
        title={title}
        artist={subtitle}
        artwork={artworkUrl}
        size={44}
      />
    </View>
  );
}

/**
 * Offers the audiences as pills. While the first answer is awaited, "friends" stands alone. If
 * loading ends without a config, "inner_circle" joins it but "everyone" does not, for that needs a
 * config which does not keep the account private.
 */
function AudienceChips({ value, onSelect }: { value: PostAudience; onSelect(audience: PostAudience): void }) {
  const { pick } = useCopy();
  const { data: config, loading } = useRemote<ComposeConfig>('/api/mobile/compose');
  const everyone: PostAudience[] = config && !isKeptPrivate(config) ? ['everyone'] : [];
  const special = specialAudiences({ config, flags: useFeatureFlags() }, true);
  // The others wait for the answer: "Everyone" must not slide under a finger that is meant for the inner circle.
  const offered: PostAudience[] =
    loading && !config ? ['friends'] : ['friends', ...everyone, 'inner_circle', ...special];
  return (
    <PillRow
      pills={offered.map((audience) => {
        const [en, ar] = AUDIENCE_PRESENTATION[audience];
        return { label: pick([en, ar]), selected: audience === value, onPress: () => onSelect(audience) };
      })}
    />
  );
}

export interface QuickMusicShareCardProps {
  media: SharedMedia;
  /**
   * Read once, when the card mounts. From then on the text in the composer store counts, and
   * another value here changes nothing.
   */
  initialCaption: string;
}

/** A song post goes to nobody's thread. */
const UNTHREADED: Terms = { config: null, flags: undefined, continues: undefined };

/** The card writes a listening post, kept like any other until it is out. */
function useSongPost(media: SharedMedia, caption: string) {
  const { userId } = useSession();
  // The initializer runs once per mount, so composer, draft keeper and sending key stay the same
  // through all renders. Made anew on a render, they would lose what was typed.
  const [{ composer, unsent }] = useState(() => {
    const part = { body: caption, selected: songSelection(media), key: sendingKey('android-share-') };
    const composer = createComposer({ userId: userId ?? '', kind: 'listening', seed: { part } });
    return { composer, unsent: createUnsentPost(composer) };
  });
  useEffect(() => {
    // The part object itself is kept, for the cleanup tells by identity whether anything has
    // replaced it since.
    const [asShared] = composer.store.get().parts;
    const close = unsent.open();
    return () => {
      // Who turned back at once has written nothing that the next composer could bring up again.
      if (composer.store.get().parts[0] === asShared) unsent.dropDraft();
      // Has to follow the drop: closing saves the draft a last time, and that save does nothing
      // only if the draft already counts as done.
      close();
    };
  }, [composer, unsent]);
  return { composer, unsent, part: composer.store.use().parts[0] };
}

/** Posts a shared song at once, or hands it to the composer. */
export function QuickMusicShareCard({ media, initialCaption }: QuickMusicShareCardProps) {
  const router = useRouter();
  const insets = useSafeAreaInsets();
  const { copy } = useCopy();
  const { composer, unsent, part } = useSongPost(media, initialCaption);
  const edit = (fields: Partial<PostDraft>) => composer.change(part.key, fields);
  const { busy: posting, error, run } = useAction();
  const goBack = useGoBack();

  // Discarding comes before leaving, so the save on unmount finds the draft done and writes
  // nothing. It also takes back a part that an earlier tap has tried to send without an answer.
  function cancel() {
    unsent.discard();
    goBack();
  }

  function postNow() {
    const fallback = copy('Could not publish the song.', 'تعذرت مشاركة الأغنية.');
    // Everything after `send` runs only for a post that is out, since a failure is thrown on.
    // `wanted` is asked at the very end: sound, pill and announcement come in any case, and only
    // going back depends on it.
    async function publish(wanted: () => boolean) {
      const pill = postingStatus.begin(copy('Sharing…', 'جاري النشر…'));
      // After a reload the card would stand here again, and a second tap would make a second post.
      router.setParams({ posted: 'yes' });
      await unsent.send(UNTHREADED, part).catch((failure) => {
        // The song is not out, so a reload may show the card again. The screen around it took the
        // mark once, at its mount, and therefore stays as it is through both changes.
        router.setParams({ posted: undefined });
        pill.markFailed(failureMessage(failure, fallback));
        // Thrown on so that the steps below are skipped and `run` learns of the failure too.
        throw failure;
      });
      // Not before the answer, for until then the draft is what a closed app would leave to its
      // writer. Not after `goBack` either, or the save on unmount could keep a song that is
      // already posted.
      unsent.dropDraft();
      playPostShared();
      pill.markSent();
      announcePosted();
      if (wanted()) goBack();
    }
    // `whileSending` makes the closing of the draft wait for this promise, so the draft's folder
    // is released only when `publish` has ended, well or badly.
    return run((wanted) => unsent.whileSending(publish(wanted)), { fallback });
  }

  // Hands over the whole part, with its key, its edits and any earlier try. The draft here is
  // dropped first so that the unmount does not save a second copy, and the seed is laid down
  // before the navigation that needs it. As the route is replaced, going back does not lead to
  // this card.
  function openComposer() {
    unsent.dropDraft();
    seedComposer({ part });
    router.replace({ pathname: '/composer', params: { kind: 'listening' } });
  }

  return (
    <KeyboardAvoider style={styles.screen}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[
          styles.page,
          { paddingTop: insets.top + 16, paddingBottom: insets.bottom + 24 },
        ]}
      >
        <View style={styles.header}>
          <Tap role="button" disabled={posting} onPress={cancel} margin={12} style={styles.side}>
            <Text size={15} tone={posting ? 'fg3' : 'accent'} style={styles.line}>
              {copy('Cancel', 'إلغاء')}
            </Text>
          </Tap>
          <Text role="heading" size={17} weight="bold" tone="fg">
            {copy('Share song', 'مشاركة أغنية')}
          </Text>
          <View style={styles.side} />
        </View>
        <SongBox media={media} />
        <Field
          composer
          multiline
          aria-label={copy('Caption', 'التعليق')}
          placeholder={copy("How's the music? (optional)", 'وش رأيك بالأغنية؟ (اختياري)')}
          value={part.body}
          onChangeText={(body) => edit({ body })}
          editable={!posting}
          style={styles.caption}
        />
        <AudienceChips value={part.audience} onSelect={(audience) => edit({ audience })} />
        {!!error && <Notice message={error} />}
        <Action
          label={posting ? copy('Posting…', 'جاري النشر…') : copy('Post now', 'نشر الآن')}
          disabled={posting}
          onPress={postNow}
        />
        <Action
          quiet
          label={copy('Edit in composer', 'تعديل في الناشر')}
          disabled={posting}
          onPress={openComposer}
        />
      </ScrollView>
    </KeyboardAvoider>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  page: { gap: 16, paddingHorizontal: 18 },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  side: { minWidth: 48 },
  song: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 14,
    borderRadius: 18,
    borderWidth: 1,
  },
  songTexts: { flex: 1, gap: 2 },
  service: { alignSelf: 'flex-start', paddingHorizontal: 8, paddingVertical: 2, borderRadius: 9 },
  line: { textAlign: 'left' },
  caption: { minHeight: 68 },
});
