/*
 * Draws the writing bar at the foot of a post and sends what it holds. Purpose, text, sticker and
 * photo live in the draft's store, and the smaller parts get one snapshot of it as `held`; a
 * change goes out through a method of `draft` and comes back as the next snapshot. Sending runs
 * inside `state.run` and then reloads the post. That reloaded detail also shows the bar when an
 * edit has already been made, so that it can close it. Stickers and photos are drawn for a new
 * comment or an answer, not during an edit.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, type TextInput, useWindowDimensions, View } from 'react-native';
import { failureMessage } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { mediaUrl } from '@/core/mediaUrls';
import { useStepBack } from '@/core/shell/stepBack';
import { shownName } from '@/core/shownName';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { WordsToCopy } from '@/design/states/WordsToCopy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { pickMedia } from '@/media/pickMedia';
import { StickerPicker } from '@/media/stickers/StickerPicker';
import { useLatePhoto } from '@/media/useLatePhoto';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import type { FeedRow } from '@/timeline/feedRow';
import type { PostState } from '../usePost';
import { type CommentDraft, canSend, type Draft, editorLabel, isMade } from './commentDraft';

/**
 * Used both by the picker and by `useLatePhoto`, so that a photo is asked for alike whichever way
 * it reaches the draft.
 */
const OPTIONS = { quality: 0.7 };

interface PartProps {
  draft: CommentDraft;
  held: Draft;
}

/**
 * Cancel leads back to a plain new comment in each case. After an edit, the words that were set
 * aside return to the field; after an answer, the typed words stay and just the addressee goes.
 */
function PurposeLine({ draft, held: { purpose }, row }: PartProps & { row: FeedRow }) {
  const { copy } = useCopy();
  if (purpose.kind === 'commentEdit')
    return <Action quiet label="Editing your comment · Cancel" onPress={draft.cancel} />;
  if (purpose.kind === 'comment') {
    // A plain new comment has nothing to cancel, so no line is drawn.
    if (!purpose.replyTo) return null;
    const name = shownName(purpose.replyTo);
    const label = copy('Replying to {name} · Cancel', 'ترد على {name} · إلغاء', { name });
    return <Action quiet label={label} onPress={draft.cancel} />;
  }
  // With both kinds of comment handled above, what remains is an edit of the post.
  return (
    <View style={styles.editorHead}>
      <Text size={15} weight="bold" tone="fg">{`${editorLabel(row)} - Editor`}</Text>
      <Tap role="button" onPress={draft.cancel} margin={12}>
        <Text size={15} weight="semibold" tone="accent">
          Cancel
        </Text>
      </Tap>
    </View>
  );
}

/**
 * The chosen sticker stays in the draft while the picker is open, so both can be drawn at once.
 * Choosing another replaces it and closes the picker, because `attach` does both in one patch.
 */
function Stickers({ draft, held: { pickerOpen, sticker } }: PartProps) {
  const { height } = useWindowDimensions();
  // A toggle can serve as the step back because `pickerOpen` goes along with it: run on a closed
  // picker, it would open it.
  useStepBack(draft.togglePicker, pickerOpen);
  return (
    <>
      {pickerOpen && (
        <View style={{ flexShrink: 1, maxHeight: height * 0.4 }}>
          <StickerPicker allowGif onSelect={(chosen) => draft.attach({ sticker: chosen })} />
        </View>
      )}
      {sticker && (
        <View style={styles.attached}>
          <Picture
            uri={mediaUrl(sticker.url ?? sticker.fallbackUrl)}
            fit="contain"
            label={sticker.label}
            style={styles.sticker}
          />
          <View style={styles.remove}>
            <Action quiet label="Remove attachment" onPress={() => draft.attach({})} />
          </View>
        </View>
      )}
    </>
  );
}

interface PhotoButtonProps extends PartProps {
  postId: string;
  onError(message: string): void;
}

/**
 * One button with two duties: without a photo it opens the picker, with one it takes the photo
 * off. `attach` writes sticker and photo together, so a picked photo drops a sticker, and
 * `attach({})` clears both.
 */
function PhotoButton({ draft, held: { photo }, postId, onError }: PhotoButtonProps) {
  const { token } = useZuiTheme();
  // The picker and `useLatePhoto` get the same string. Change it for both or for neither, or the
  // two no longer speak of the same post.
  const place = `/post/${postId}`;
  useLatePhoto(place, (late) => draft.attach({ photo: late }), OPTIONS);

  async function chooseCommentPhoto() {
    try {
      // The first picked item is used. An empty list changes nothing, and what was attached before
      // stays.
      const [picked] = await pickMedia({ ...OPTIONS, place });
      if (picked) draft.attach({ photo: picked });
    } catch (failure) {
      onError(failureMessage(failure, 'Could not open photos.'));
    }
  }

  return (
    <Tap
      role="button"
      label={photo ? 'Remove comment photo' : 'Add comment photo'}
      onPress={photo ? () => draft.attach({}) : chooseCommentPhoto}
      style={[styles.button, styles.photoButton]}
    >
      {photo ? (
        <Picture uri={photo.uri} style={styles.thumbnail} />
      ) : (
        <Icon name="image-outline" size={22} color={token('fg2')} />
      )}
    </Tap>
  );
}

/** What was being written under a post that is gone. */
export const LeftWords = ({ draft }: Pick<PartProps, 'draft'>) => (
  <WordsToCopy>{draft.store.use().text}</WordsToCopy>
);

/** The foot of a post: writes comments and answers, and edits a comment or the post itself. */
export function CommentBar({ state, row, draft }: { state: PostState; row: FeedRow; draft: CommentDraft }) {
  const { token } = useZuiTheme();
  const { copy } = useCopy();
  const held = draft.store.use();
  const isOnItsWay = draft.useIsSending();
  /** On a slow line what has arrived does not show for some seconds, and would be written again. */
  const [isAwaited, setAwaited] = useState(false);
  // Covers the request and the reload after it. It changes the placeholder; whether the button can
  // be pressed depends on `ready`.
  const isSending = isOnItsWay || isAwaited;
  const { purpose, text, pickerOpen } = held;
  const editsPost = purpose.kind === 'postEdit';
  const isNew = purpose.kind === 'comment';
  // Blank text with a sticker is ready as a new comment but not as an edit, since an attachment
  // counts for new comments alone.
  const ready = canSend(held) && !state.busy;

  const field = useRef<TextInput>(null);
  const begun = draft.begun.use();
  // A count, not a flag, so that a second answer chosen right after the first runs the effect
  // again. At 0 nothing was chosen yet, and the field leaves the focus alone.
  useEffect(() => {
    if (begun === 0) return;
    // The sheet that this was chosen in first gives the focus back.
    const timer = setTimeout(() => field.current?.focus());
    // If another choice or an unmount comes before the timer fires, the earlier call for focus is
    // dropped.
    return () => clearTimeout(timer);
  }, [begun]);

  // For an edit from “Evening” to “Night” this turns true once the loaded post reads “Night”. An
  // edit with nothing changed does not count as made, nor does a new comment. While busy it stays
  // false, as a running save closes its own edit.
  const isDone = !state.busy && !!state.detail.data && isMade(held, state.detail.data);
  // The effect below depends on `finish`, and a plain function would be a new one on each drawing.
  // Clearing the error matters too: it may tell of a failure whose edit did arrive.
  const finish = useLatest(() => {
    draft.cancel();
    state.setError(null);
  });
  useEffect(() => {
    if (isDone) finish();
  }, [isDone, finish]);

  // A failed send throws before the reload, so the draft stays and the failure goes to
  // `state.run`.
  async function send() {
    await draft.send();
    setAwaited(true);
    await state.detail.reload();
    setAwaited(false);
  }

  // Words that were begun before that are still their writer's to copy.
  if (row.commentsDisabled && isNew && !canSend(held)) return null;
  const invitation = row.shape === 'thought' ? 'Share your thought' : 'Join the moment';
  // The border has the same width in both looks and just its colour changes, so entering an edit
  // does not shift the field.
  const frame = {
    backgroundColor: token(editsPost ? 'bg2' : 'bg3'),
    borderColor: editsPost ? token('accent-ink') : 'transparent',
  };
  return (
    <View style={[styles.bar, { borderColor: token('border') }]}>
      <PurposeLine draft={draft} held={held} row={row} />
      {isNew && <Stickers draft={draft} held={held} />}
      <View style={[styles.group, frame]}>
        {isNew && (
          <Tap
            role="button"
            label={pickerOpen ? 'Close stickers' : 'Stickers and GIFs'}
            onPress={draft.togglePicker}
            style={styles.button}
          >
            <Icon name={pickerOpen ? 'close' : 'add'} size={24} color={token('fg2')} />
          </Tap>
        )}
        {isNew && state.features?.comment_photos !== false && (
          <PhotoButton draft={draft} held={held} postId={row.id} onError={state.setError} />
        )}
        <Field
          ref={field}
          composer
          multiline
          aria-label={editsPost ? 'Edit moment' : 'Reply'}
          placeholder={editsPost ? 'Your moment' : isSending ? copy('Sending…', 'جاري الإرسال…') : invitation}
          value={text}
          onChangeText={draft.type}
          style={[styles.field, !isNew && styles.alone]}
        />
        {(state.busy || ready) && (
          <Tap
            role="button"
            label={editsPost ? 'Save' : 'Send'}
            disabled={!ready}
            onPress={() => state.run(send)}
            style={[styles.button, { backgroundColor: token('accent'), opacity: ready ? 1 : 0.4 }]}
          >
            <Icon name={editsPost ? 'checkmark' : 'paper-plane'} size={19} color={token('on-accent')} />
          </Tap>
        )}
      </View>
    </View>
  );
}

/**
 * Sizes that hang together: a button is 40 high with a margin of 2 above and below, which gives
 * 44, and one line of the field is 24 plus twice 10, also 44. As the field grows towards 160,
 * `flex-end` keeps the buttons beside its last line.
 */
const styles = StyleSheet.create({
  bar: { flexShrink: 1, gap: 8, paddingHorizontal: 10, paddingVertical: 8, borderTopWidth: 1 },
  editorHead: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 8,
    minHeight: 28,
  },
  remove: { flexShrink: 1 },
  attached: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  sticker: { width: 64, height: 64 },
  group: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    borderRadius: 24,
    borderWidth: 1,
    paddingHorizontal: 2,
  },
  button: {
    width: 40,
    height: 40,
    marginVertical: 2,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
  },
  photoButton: { width: 42 },
  thumbnail: { width: 32, height: 32, borderRadius: 8 },
  field: {
    flex: 1,
    minHeight: 44,
    maxHeight: 160,
    // One height in both scripts: else the bar jumps with the first Arabic letter.
    lineHeight: 24,
    paddingVertical: 10,
    paddingHorizontal: 6,
    backgroundColor: 'transparent',
  },
  alone: { paddingLeft: 14 },
});
