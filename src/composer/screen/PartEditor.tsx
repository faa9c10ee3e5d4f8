/*
 * Draws what the part at hand is written with, chosen by its kind, by what it already holds and by
 * what the terms offer. Changes go two ways: `edit` alters the part itself, while `composer.set`
 * alters what is open around it, such as a picker, the drafts list or the error. The components
 * declared here keep no state of their own. Taking up a saved draft is the one step that waits,
 * because the present part goes to `draftsSetAside` before anything replaces it.
 */
import { StyleSheet } from 'react-native';
import { failureMessage } from '@/core/failure';
import { mediaUrl } from '@/core/mediaUrls';
import { Revealed } from '@/design/controls/Revealed';
import { PeoplePicker } from '@/media/PeoplePicker';
import { CheckinPlace } from '@/media/places/CheckinPlace';
import { StickerPicker } from '@/media/stickers/StickerPicker';
import { VoiceRecorder } from '@/media/voice/VoiceRecorder';
import { Picture } from '@/platform/pictures/picture';
import { narrowerOf } from '../audience/audiences';
import { characterLimit, emptyDraft, ONLY_ME } from '../draft/postDraft';
import { SavedDraftPicker } from '../draft/SavedDraftPicker';
import { draftsSetAside, type SavedDraft } from '../draft/savedDrafts';
import { SeasonPicker } from '../slots/SeasonPicker';
import { ComposerQuote } from '../typing/ComposerQuote';
import { ConnectedThoughts } from '../typing/ConnectedThoughts';
import { PollFields } from '../typing/PollFields';
import type { SongOffer } from '../typing/useMusicLink';
import { isContinuation, offersFollowUps, offersPoll, voiceLimitSeconds } from './offers';
import { PartCaption } from './PartCaption';
import { PartPhotos } from './PartPhotos';
import type { PartProps } from './partProps';

/**
 * The keys match what `peoplePicker` can be besides null, so one picker serves both lists, with a
 * limit of 20 for `tags` and 200 for `recipients`.
 */
const MOST_PEOPLE = { tags: 20, recipients: 200 };

/** The lists that the tool bar opens. */
function OpenLists({ composer, state, terms, part, edit }: PartProps) {
  const { draftsList, peoplePicker } = state;
  async function takeUp({ text, audience, part: saved }: SavedDraft) {
    try {
      // True when the part continues nothing: without `terms.continues`, index 0 gives true and
      // index 1 false. A continuation is set aside with `ONLY_ME` laid over it.
      const isAlone = !isContinuation(terms, state.index);
      // Awaited before `edit`, so a failure leaves the part as it was and the list open, with the
      // message in `error`.
      await draftsSetAside(composer.userId, isAlone ? part : { ...part, ...ONLY_ME });
      // What stood here keeps its key.
      const { key } = emptyDraft(part.kind);
      // A saved part is taken whole only into a part of its own kind. A saved quote taken into a
      // thought brings just its text, as the body, and its audience.
      const taken = saved?.kind === part.kind ? saved : { body: text, audience };
      // The first part tells who sees the others too: neither is to reach whom it was not for.
      const isShared = isAlone && state.parts.length > 1;
      const shared = { audience: narrowerOf(part.audience, audience), recipients: [] };
      // The order of the spreads matters. `tried` and `feeling` are cleared first, so a saved part
      // may bring its own; `shared` follows `taken`, so the narrower audience wins; `since` comes
      // last and is cleared whatever was saved.
      edit({
        key,
        tried: undefined,
        feeling: undefined,
        ...taken,
        ...(isShared && shared),
        since: undefined,
      });
      composer.set({ draftsList: false });
    } catch (failure) {
      composer.set({ error: failureMessage(failure) });
    }
  }

  return (
    <>
      {draftsList && (
        <Revealed>
          <SavedDraftPicker owner={composer.userId} onSelect={takeUp} />
        </Revealed>
      )}
      {peoplePicker && (
        <Revealed key={peoplePicker}>
          <PeoplePicker
            selected={part[peoplePicker]}
            limit={MOST_PEOPLE[peoplePicker]}
            onChange={(ids) => edit({ [peoplePicker]: ids })}
            onDone={() => composer.set({ peoplePicker: null })}
          />
        </Revealed>
      )}
    </>
  );
}

/**
 * In a sticker part the picker stays after a choice, as the kind alone shows it; elsewhere the
 * choice closes it. The preview is keyed by the sticker's id, so another sticker mounts it afresh.
 */
function Stickers({ composer, state, part: { kind, sticker }, edit }: PartProps) {
  return (
    <>
      {(kind === 'sticker' || state.stickerPicker) && (
        <Revealed>
          <StickerPicker
            onSelect={(sticker) => {
              edit({ sticker });
              composer.set({ stickerPicker: false });
            }}
          />
        </Revealed>
      )}
      {sticker && kind !== 'photo' && (
        <Revealed key={sticker.id}>
          <Picture uri={mediaUrl(sticker.url)} fit="contain" style={styles.sticker} />
        </Revealed>
      )}
    </>
  );
}

/** Everything that the part at hand is written with, by its kind. */
export function PartEditor({ songOffer, ...props }: PartProps & { songOffer: SongOffer | null }) {
  const { composer, state, terms, part, edit } = props;
  const { kind, selected } = part;
  const disabled = state.busy;
  // Follow-ups and poll fields never show together: the former need an empty poll, the latter at
  // least one option. A recording reported again under the address that the part already has
  // changes nothing.
  return (
    <>
      {kind === 'checkin' && (
        <CheckinPlace
          place={part.place}
          preset={part.preset}
          coordinates={part.coordinates}
          disabled={disabled}
          onChange={(place, preset, coordinates) => edit({ place, preset, coordinates })}
          onError={(error) => composer.set({ error })}
        />
      )}
      <PartCaption {...props} songOffer={songOffer} />
      <OpenLists {...props} />
      {kind === 'watching' && selected?.targetType === 'show' && !!selected.targetId && (
        <SeasonPicker id={selected.targetId} selected={part.season} onSelect={(season) => edit({ season })} />
      )}
      {kind === 'voice' && (
        <VoiceRecorder
          initial={part.voice}
          used={part.voice?.uri}
          limit={voiceLimitSeconds(terms)}
          onUnused={(unusedTake) => composer.set({ unusedTake })}
          onRecorded={(uri, durationMs) => uri !== part.voice?.uri && edit({ voice: { uri, durationMs } })}
        />
      )}
      <Stickers {...props} />
      {kind === 'quote' && (
        <ComposerQuote
          title={part.quoteTitle}
          onTitle={(quoteTitle) => edit({ quoteTitle })}
          character={part.character}
          onCharacter={(character) => edit({ character })}
          disabled={disabled}
        />
      )}
      {offersFollowUps(terms, part, state.index) && (
        <ConnectedThoughts
          entries={part.followUps}
          onChange={(followUps) => edit({ followUps })}
          limit={characterLimit(kind, terms.config)}
          disabled={disabled}
        />
      )}
      {kind === 'photo' && <PartPhotos {...props} />}
      {offersPoll(terms, part) && part.poll.length > 0 && (
        <Revealed>
          <PollFields options={part.poll} onChange={(poll) => edit({ poll })} disabled={disabled} />
        </Revealed>
      )}
    </>
  );
}

const styles = StyleSheet.create({ sticker: { width: 120, height: 120, alignSelf: 'center' } });
