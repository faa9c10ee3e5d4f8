/*
 * Chooses how the content of one message is drawn. Unsent and locked messages are settled first,
 * since neither has content to show; after them each kind is tried together with the data it
 * needs. A kind whose data is missing falls through to the end, where an invite link becomes a
 * card and the rest becomes text. Presses go back through the actions given to the row, while
 * places open a link directly.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePlayer } from '@/core/audio/playback';
import { Action } from '@/design/controls/Action';
import { useCopy } from '@/design/copy';
import { inReadersLanguage } from '@/design/readersLanguage';
import { Text } from '@/design/Text';
import { PostPhotos } from '@/media/PostPhotos';
import { Picture } from '@/platform/pictures/picture';
import { openUrl } from '@/platform/system/openUrl';
import { Tap } from '@/platform/touch/tap';
import { ChatPostCard } from '../cards/ChatPostCard';
import { InviteCard } from '../cards/InviteCard';
import type { MessageData } from '../state/content';
import { useMessages } from '../state/messages';
import { arcadeLink } from '../text/arcadeLink';
import { byFirstLetter } from '../text/direction';
import { MessageText } from '../text/MessageText';
import { isPing, messageSummary } from '../thread/chatMessage';
import { Ping } from './Ping';
import { geoLink, pictureOf, type RowModel, timeOfDay } from './rowModel';
import { SongRow, soundOfSong } from './SongRow';
import { VoicePlayer } from './VoicePlayer';

/**
 * The content itself calls only choose and view.
 */
export interface RowActions {
  /** Opens the sheet of a message. */
  choose(messageId: string): void;
  /** Shows a picture over the whole screen. */
  view(address: string): void;
  scrollTo(messageId: string): void;
  /** Told of a message that is drawn without its photo or recording; the answer ends it. */
  awaitFile(messageId: string): () => void;
}

export type RowProps = RowModel & { actions: RowActions };

/**
 * Anchored at both ends, so one foreign character, such as a slash, or a length of 9 refuses the
 * whole id.
 */
const TRACK_ID = /^[A-Za-z0-9]{10,50}$/;
/**
 * Serves as the estimate given to PostPhotos and as the width of the box around it, which have to
 * agree.
 */
const PHOTO_WIDTH = 200;
/** Until the file of these is there, they show as what they are. */
const FILES = ['photo', 'sticker', 'voice'];

/** Whoever has no PIN reads what was sent before they took up this device on the earlier one alone. */
function Locked({ own }: { own: boolean }) {
  const { needsSetup, missing } = useMessages();
  return (
    <Text translate size={15} tone={own ? 'on-accent' : 'quiet'}>
      {needsSetup || missing === 'inBoth'
        ? 'This message is locked. It may open on the device that you used before.'
        : 'This message is locked. Enter your Message PIN or refresh to try again.'}
    </Text>
  );
}

function Unsent({ id, own }: { id: string; own: boolean }) {
  const { stop } = usePlayer();
  // It would play on, with nothing left to stop it by.
  useEffect(() => {
    // Only the id is known here, not the former kind, so both the sound under the message's id and
    // the one under its song id are stopped.
    stop(id);
    stop(soundOfSong(id));
  }, [id, stop]);
  return (
    <Text translate size={15} tone={own ? 'on-accent' : 'quiet'} style={styles.italic}>
      Message unsent
    </Text>
  );
}

/** A message drawn by its kind, or as text where the data of its kind is missing. */
export function MessageContent({ message, own, position, positionAt, ended, actions }: RowProps) {
  const { id, opened } = message;
  const choose = () => actions.choose(id);
  const ink = own ? 'on-accent' : 'fg';

  // Comes before the test for locked: an unsent message without opened content would otherwise ask
  // for a PIN.
  if (message.isUnsent) return <Unsent id={id} own={own} />;
  if (!opened) return <Locked own={own} />;
  const { kind, body, data, mediaUri } = opened;
  if (isPing(kind)) return <Ping kind={kind} body={body} />;

  // May be empty for a sticker or photo. Both branches below are then passed over, and the message
  // ends as its summary.
  const picture = pictureOf(message);
  if (kind === 'sticker' && picture) {
    return (
      <Tap role="button" label="Open sticker" onPress={() => actions.view(picture)} onLongPress={choose}>
        <Picture uri={picture} fit="contain" style={styles.sticker} />
      </Tap>
    );
  }
  // openPost receives choose, so it leads to the message's sheet and not to a post.
  if (kind === 'photo' && picture) {
    return (
      <View style={styles.photo}>
        <PostPhotos
          privatePhoto
          fill
          photos={[picture]}
          estimatedWidth={PHOTO_WIDTH}
          maxHeight={240}
          openPost={choose}
        />
      </View>
    );
  }
  if (kind === 'post' && data) return <ChatPostCard data={data} tone={ink} />;
  // A missing track id becomes an empty string, which fails the pattern. Such a song is drawn from
  // its body as text.
  if (kind === 'music' && data && TRACK_ID.test(data.trackId ?? ''))
    return <SongRow id={id} song={data} own={own} onLongPress={choose} />;
  if (kind === 'voice' && mediaUri)
    return <VoicePlayer id={id} uri={mediaUri} seconds={data?.duration} own={own} />;
  // An empty name also gets the general label, which ?? would let through.
  if (kind === 'location') return <Place label={data?.name || 'View location'} at={data} />;
  // The place comes from the row's position, not from the message's own data, and the time line
  // appears only when positionAt is set.
  if (kind === 'live_location')
    return (
      <>
        <Place label={ended ? 'Live location ended' : 'View live location'} at={position} />
        {positionAt && <PositionTime at={timeOfDay(positionAt)} ink={ink} />}
      </>
    );

  // Reached by plain text and by whatever fell through above. Where an invite is found, its card
  // takes the place of the text.
  const invite = arcadeLink(body);
  if (invite) return <InviteCard roomId={invite.roomId} />;
  // A voice message without its file shows its summary in the reader's language; a music message
  // that fell through shows its body.
  const text = FILES.includes(kind) ? inReadersLanguage(messageSummary(message)) : body;
  // Direction is worked out from the text as shown, which for a summary may differ from the
  // body's.
  return (
    <Text size={15} tone={ink} {...byFirstLetter(text, styles.text)}>
      <MessageText text={text} tone={ink} onLongPress={choose} />
    </Text>
  );
}

function Place({ label, at }: { label: string; at?: MessageData }) {
  // Without a usable position there is no link. The button still shows, and pressing it does
  // nothing; a link that fails to open is passed over silently.
  const link = geoLink(at);
  return <Action quiet label={label} onPress={() => link && openUrl(link).catch(() => {})} />;
}

function PositionTime({ at, ink }: { at: string; ink: 'on-accent' | 'fg' }) {
  const { copy } = useCopy();
  return (
    <Text size={12} tone={ink} style={styles.positionTime}>
      {copy('Position from {time}', 'الموقع الساعة {time}', { time: at })}
    </Text>
  );
}

const styles = StyleSheet.create({
  positionTime: { marginTop: 4, textAlign: 'center' },
  italic: { fontStyle: 'italic' },
  text: { lineHeight: 22 },
  sticker: { width: 224, height: 224 },
  photo: { width: PHOTO_WIDTH, borderRadius: 12, overflow: 'hidden' },
});
