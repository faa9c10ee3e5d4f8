/*
 * Keeps a member's text cards and moves between three views: the list, the form for one draft, and
 * the designer. `draft` and `designing` choose the view; the designer needs both. Edits stay in
 * `draft` until a save hands them to the library. Leaving the form goes through `leave`, which
 * saves what changed and moves on only if that worked. The same function runs when the app goes to
 * the background.
 */
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { useLatest } from '@/core/latest';
import { Action } from '@/design/controls/Action';
import { ask } from '@/design/controls/alert';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { onLeave } from '@/platform/system/appState';
import { buildRow } from '@/timeline/buildRow';
import { CardSheet } from './CardSheet';
import type { CardDesign } from './cardDesign';
import { PostShareEditor } from './PostShareEditor';
import { CARD_LIBRARY_LIMIT, openSavedCards, type SavedCard } from './savedCards';

/**
 * Limits the name field and also the name taken from a card's words.
 */
const LONGEST_NAME = 60;

export interface CardLibraryProps {
  /** The member's user id, name and avatar path. */
  owner: string;
  author: string;
  avatar?: string | null;
  /**
   * Called only after `leave` has finished when a draft is open.
   */
  close(): void;
}

interface CardListProps {
  /**
   * Null means there is no list yet: a new card can't be started, and neither notice is shown.
   */
  cards: SavedCard[] | null;
  /**
   * Serves new cards as well as stored ones; a new card is only a draft and enters the list once
   * saved.
   */
  edit(card: SavedCard): void;
  remove(card: SavedCard): void;
}

function CardList({ cards, edit, remove }: CardListProps) {
  // Also true for a list that already exceeds the limit. Stored cards can still be opened and
  // deleted then.
  const isFull = cards !== null && cards.length >= CARD_LIBRARY_LIMIT;
  return (
    <>
      <Action
        label="New card"
        disabled={cards === null || isFull}
        onPress={() => edit({ id: Date.now().toString(36), name: '', words: '', design: {} })}
      />
      {cards?.length === 0 && <Notice message="No saved cards yet." />}
      {isFull && <Notice message="Delete a saved draft to make another card." />}
      {cards?.map((card) => (
        <View key={card.id} style={styles.entry}>
          <View style={styles.name}>
            <Action quiet label={card.name} onPress={() => edit(card)} />
          </View>
          <Action quiet label="Delete draft" onPress={() => remove(card)} />
        </View>
      ))}
    </>
  );
}

/** Text cards that are no posts: written, designed and kept on this device. */
export function CardLibrary({ owner, author, avatar, close }: CardLibraryProps) {
  // Opened again only when the owner changes; a new object on each render would make the effect
  // below load each time.
  const library = useMemo(() => openSavedCards(owner), [owner]);
  const cards = library.store.use();
  const { busy, error, run, setError } = useAction();
  const [draft, setDraft] = useState<SavedCard | null>(null);
  const [designing, setDesigning] = useState(false);

  useEffect(() => {
    library.load().catch(() => setError('Could not open your card library.'));
  }, [library, setError]);

  async function remove({ id }: SavedCard) {
    const message = 'The saved draft will be removed from this device.';
    // Declining ends here, before anything is touched.
    if (!(await ask({ title: 'Delete this card?', message, yes: 'Delete', destructive: true }))) return;
    await run(() => library.remove(id), {
      deed: `remove ${id}`,
      onError: () => setError('Could not remove the card.'),
    });
  }

  // Gives back the outcome of `run`, which callers compare with 'done'. A failure sets the error
  // text and is not thrown to them.
  const save = (card: SavedCard) =>
    run(() => library.save(card), {
      deed: `save ${card.id}`,
      onError: () => setError('Could not save the card.'),
    });

  async function saveDraft(card: SavedCard) {
    // On any other outcome the form stays open with its text, beside the error.
    if ((await save(card)) === 'done') setDraft(null);
  }

  /** A card that was written on is saved, under its first words while it has no name. */
  async function leave(card: SavedCard, then: () => void) {
    // A card not yet stored is compared with a blank one that borrows its design. An untouched new
    // card, or one where only the design was changed, therefore counts as unchanged and is not
    // saved.
    const held = cards?.find(({ id }) => id === card.id) ?? { name: '', words: '', design: card.design };
    // The design is compared by identity, so a new object counts as a change even with equal
    // values.
    const isChanged = card.name !== held.name || card.words !== held.words || card.design !== held.design;
    // With a blank name and 200 characters of words, the first 60 become the name.
    const name = card.name.trim() ? card.name : card.words.trim().slice(0, LONGEST_NAME);
    // `then` runs at once when there is nothing to save or nothing to name the card by. Otherwise
    // it waits for the save, and a failed one keeps the member on the draft.
    if (!isChanged || !name || (await save({ ...card, name })) === 'done') then();
  }

  // A phone may end the app behind another one.
  const keep = useLatest(() => draft && leave(draft, () => {}));
  // The save here passes an empty `then`, so the draft remains open when the member returns.
  useEffect(() => onLeave(keep), [keep]);

  if (draft && designing) {
    // The designer expects a feed row, so the draft poses as a post with only its words, author
    // and id filled in.
    const post = {
      id: draft.id,
      kind: 'post',
      body: draft.words,
      createdAt: '',
      name: author,
      avatarUrl: avatar,
      reactions: [],
    };
    // Calls the library directly and not through `save`, so that a failure rejects back to the
    // editor, which shows its own message. The draft and the view change only after the save, so a
    // failure leaves the designer open.
    const saveDesign = async (design: CardDesign) => {
      await library.save({ ...draft, design });
      setDraft({ ...draft, design });
      setDesigning(false);
    };
    // `onDesign` copies each change into the draft, which lets a background save or `leave`
    // include it. `close` returns to the form, while `leave` saves and closes the whole library.
    return (
      <PostShareEditor
        row={buildRow(post, 0)}
        initialPhoto={0}
        design
        initialDesign={draft.design}
        saveDesign={saveDesign}
        onDesign={(design) => setDraft({ ...draft, design })}
        close={() => setDesigning(false)}
        leave={() => leave(draft, close)}
      />
    );
  }

  // Closing the sheet with a draft open takes the saving route; from the list it closes directly.
  return (
    <CardSheet title="Card creator" close={() => (draft ? leave(draft, close) : close())}>
      {!!error && <Notice message={error} />}
      {draft ? (
        <>
          <Field
            aria-label="Card name"
            placeholder="Card name"
            maxLength={LONGEST_NAME}
            value={draft.name}
            onChangeText={(name) => setDraft({ ...draft, name })}
          />
          <Field
            composer
            multiline
            aria-label="Card words"
            placeholder="Write on the card"
            maxLength={400}
            value={draft.words}
            onChangeText={(words) => setDraft({ ...draft, words })}
            style={styles.words}
          />
          <Action
            label="Design card"
            disabled={!draft.name.trim() || !draft.words.trim()}
            onPress={() => setDesigning(true)}
          />
          <Action
            quiet
            label={busy ? 'Saving…' : 'Save draft'}
            disabled={busy || !draft.name.trim()}
            onPress={() => saveDraft(draft)}
          />
          <Action quiet label="Back to cards" onPress={() => leave(draft, () => setDraft(null))} />
        </>
      ) : (
        <CardList cards={cards} edit={setDraft} remove={remove} />
      )}
    </CardSheet>
  );
}

const styles = StyleSheet.create({
  entry: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flex: 1 },
  words: { minHeight: 160 },
});
