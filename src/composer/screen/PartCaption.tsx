/*
 * Places the caption field of the open part inside the slot that suits its kind, and adds what
 * reacts to the text: a song offer, mention suggestions and the character counter. PartCaption
 * builds the field once and passes it down as an element, and the slots lay it out beside their
 * tile. The text lives in the part and is changed with edit; caret, search, source and errors live
 * in the composer's state and are changed with composer.set.
 */
import { type ReactNode, useRef } from 'react';
import { StyleSheet, type TextInput } from 'react-native';
import { failureMessage } from '@/core/failure';
import { mediaUrl } from '@/core/mediaUrls';
import { Field } from '@/design/controls/Field';
import { Revealed } from '@/design/controls/Revealed';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { characterLimit } from '../draft/postDraft';
import { offersVideo, pick } from '../send/pick';
import { ComposerMediaSlot, type ComposerMediaSlotProps } from '../slots/ComposerMediaSlot';
import { ComposerPhotoSlot } from '../slots/ComposerPhotoSlot';
import { watchingSources } from '../slots/candidates';
import { Counter } from '../typing/Counter';
import { mentionPrefix, withMention } from '../typing/captionEdits';
import { MentionSuggestions } from '../typing/MentionSuggestions';
import { SongOfferCard } from '../typing/SongOfferCard';
import type { SongOffer } from '../typing/useMusicLink';
import { isForBooks, useSelectionSearch } from '../typing/useSelectionSearch';
import { captionPlaceholder } from './kindTexts';
import { isOn, photoRoom } from './offers';
import type { PartProps } from './partProps';

type SlotProps = PartProps & { caption: ReactNode };

/**
 * Searches for what the post is about and lets one result be chosen. A new choice resets the
 * season and the book status, which belonged to the previous one. Typing a search or changing the
 * source clears the error, so that a failure doesn't outlast the query that caused it.
 */
function MediaSlot(props: SlotProps & Pick<ComposerMediaSlotProps, 'kind'>) {
  const { composer, state, terms, part, edit, kind, caption } = props;
  const { source, search } = state;
  const { copy } = useCopy();
  // A failed search is reported in the composer's shared error. Books get a sentence of their own
  // in the reader's language; other failures keep their own message.
  const { results, searching } = useSelectionSearch({ kind, source, query: search }, (failure) =>
    composer.set({
      error: isForBooks({ kind, source })
        ? copy("Couldn't load books. Try again.", 'ما قدرنا نحمّل الكتب. جرّب مرة ثانية.')
        : failureMessage(failure),
    }),
  );
  return (
    <ComposerMediaSlot
      kind={kind}
      caption={caption}
      selected={part.selected}
      onSelect={(selected) => edit({ selected, season: null, bookStatus: 'reading' })}
      results={results}
      loading={searching}
      search={search}
      onSearch={(search) => composer.set({ search, error: '' })}
      source={source}
      sources={watchingSources.filter((each) => each !== 'book' || isOn(terms, 'reading_posts'))}
      onSource={(source) => composer.set({ source, error: '' })}
      bookStatus={part.bookStatus}
      onBookStatus={(bookStatus) => edit({ bookStatus })}
      disabled={state.busy}
    />
  );
}

function PhotoSlot({ composer, state, terms, part, edit, caption }: SlotProps) {
  // A video still as it was chosen counts as being prepared even before any progress is known:
  // null becomes 0, which disables the slot. A known 0.4 stays 0.4, and without such a video null
  // stays null and the slot can be used.
  const preparing = part.video?.asChosen ? (state.preparing ?? 0) : state.preparing;
  return (
    <ComposerPhotoSlot
      caption={caption}
      photos={part.photos}
      sticker={part.kind === 'photo' ? mediaUrl(part.sticker?.url) : undefined}
      video={part.video?.still}
      offersVideo={offersVideo(terms, part)}
      room={photoRoom(terms, part)}
      onPick={(camera) => pick(composer, terms, part, camera)}
      onRemove={() => edit({ photos: [], video: null })}
      removable={part.kind !== 'photo' && part.photos.length > 0}
      disabled={state.busy || preparing !== null || terms.isAwaited}
      preparing={preparing}
    />
  );
}

function CaptionInItsSlot(props: SlotProps) {
  const { kind } = props.part;
  if (kind === 'watching' || kind === 'listening' || kind === 'playing') {
    // The key mounts a new slot when the kind changes, so a search for one kind doesn't leave its
    // state to the next.
    return <MediaSlot key={kind} {...props} kind={kind} />;
  }
  // Kinds without a slot show the bare field.
  return kind === 'photo' || kind === 'checkin' ? <PhotoSlot {...props} /> : props.caption;
}

/** The caption, the tile beside it, and what answers to the text as it is typed. */
export function PartCaption({ songOffer, ...props }: PartProps & { songOffer: SongOffer | null }) {
  const { composer, state, terms, part, edit } = props;
  const chooser = useCopy();
  const field = useRef<TextInput>(null);
  // Null while busy, which takes the suggestions away together with the chance to edit.
  const prefix = state.busy ? null : mentionPrefix(part.body, state.caret);

  // Puts the chosen name into the text at the caret. Focus returns to the field, and the new caret
  // is set twice: as the known position, and as the forced one that moves the field's own caret
  // behind the name. The next typing or caret movement releases the forced one.
  function mention(username: string) {
    const { body, caret } = withMention(part.body, state.caret, username);
    field.current?.focus();
    edit({ body });
    composer.set({ caret, forcedCaret: caret });
  }

  const caption = (
    <Field
      ref={field}
      composer
      multiline
      aria-label="Caption"
      placeholder={captionPlaceholder(part.kind, state.source, chooser)}
      value={part.body}
      onChangeText={(body) => {
        // Released with the first typed character, or the field would be held at a position that
        // the new text has passed.
        composer.set({ forcedCaret: null });
        edit({ body });
      }}
      selection={state.forcedCaret ?? undefined}
      // On a phone one that is kept would draw the caret back from wherever its writer puts it.
      onSelectionChange={({ nativeEvent }) =>
        composer.set({ caret: nativeEvent.selection, forcedCaret: null })
      }
      // Not again when a slot moves the field: its search has just taken the focus.
      autoFocus={state.parts.length > 1 && !state.busy && !field.current}
      editable={!state.busy}
      style={styles.caption}
    />
  );
  // A playing post has two slots. The field already sits in the media slot and can't stand in
  // both, so the photo slot gets this line in the caption's place.
  const credit = (
    <Text size={11} tone="quiet">
      Game data by IGDB
    </Text>
  );
  return (
    <>
      <CaptionInItsSlot {...props} caption={caption} />
      {songOffer && (
        <Revealed>
          <SongOfferCard {...songOffer} disabled={state.busy} />
        </Revealed>
      )}
      {part.kind === 'playing' && <PhotoSlot {...props} caption={credit} />}
      {!!prefix && <MentionSuggestions key={prefix} prefix={prefix} choose={mention} />}
      <Counter length={part.body.length} limit={characterLimit(part.kind, terms.config)} />
    </>
  );
}

const styles = StyleSheet.create({
  caption: { minHeight: 48, paddingHorizontal: 6, borderRadius: 0, backgroundColor: 'transparent' },
});
