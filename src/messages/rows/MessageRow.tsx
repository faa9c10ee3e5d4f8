/*
 * Draws one row of a chat: a day label where one is due, then either a centred notice of a
 * screenshot or a bubble with its time below. `MessageRow` settles those cases and hands the whole
 * row on to `Bubble`, which puts the sender's name, the forwarded mark, the quote and the
 * reactions around `MessageContent`. No component here keeps state: presses go out through
 * `actions` with the id of a message, and what is shown comes in with the row.
 */
import { memo, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { dotted } from '@/core/dotted';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { inReadersLanguage } from '@/design/readersLanguage';
import { english } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { isPending, isPing, isScreenshotNotice, kindOf, messageSummary } from '../thread/chatMessage';
import { lacksFile } from '../thread/pageReader';
import { MessageContent, type RowProps } from './MessageContent';
import { pictureOf, separatorOf, timeLine } from './rowModel';

/**
 * `memo` compares the fields one by one by identity, so a row is spared a redraw only while its
 * caller passes the same `message`, `quoted` and `actions` objects as before.
 */
export const MessageRow = memo(function MessageRow(row: RowProps) {
  const { message, own, sender, read, actions } = row;
  // Set for the first row, and where the row above was written on another local day: a message of
  // 0:01 below one of 23:59 gets a label.
  const day = separatorOf(row);
  const isAwaited = lacksFile(message);
  // Whatever `awaitFile` returns becomes the effect's cleanup. React runs it once the file is no
  // longer lacking, when the id or `actions` changes, and when the row goes.
  useEffect(() => (isAwaited ? actions.awaitFile(message.id) : undefined), [isAwaited, message.id, actions]);
  return (
    <Box style={styles.row}>
      {day && <Pill text={day} />}
      {isScreenshotNotice(message) ? (
        <Pill text={own ? 'You took a screenshot' : english('{sender} took a screenshot', { sender })} />
      ) : (
        <View role="article" style={own ? styles.right : styles.left}>
          <Bubble {...row} />
          <Box style={styles.time}>
            <Text size={12} tone="quiet">
              {timeLine(message)}
            </Text>
            {own && <Progress isOnItsWay={isPending(message)} read={read} />}
          </Box>
        </View>
      )}
    </Box>
  );
});

/** How far an own message has come. Behind a long recording it may wait for minutes. */
function Progress({ isOnItsWay, read }: { isOnItsWay: boolean; read: boolean }) {
  const { token } = useZuiTheme();
  const { copy } = useCopy();
  // Being on its way outranks being read. `rowsOf` never marks a pending message as read, so the
  // icon's colour can go by `read` alone.
  const icon = isOnItsWay ? 'time-outline' : read ? 'checkmark-done' : 'checkmark';
  const label = isOnItsWay
    ? copy('Sending…', 'جاري الإرسال…')
    : read
      ? copy('Read', 'انقرت')
      : copy('Not read yet', 'لسا ما انقرت');
  return (
    <View role="img" aria-label={label}>
      <Icon name={icon} size={14} color={token(read ? 'accent-ink' : 'fg3')} />
    </View>
  );
}

/**
 * Serves day labels and screenshot notices alike. It takes no presses, so a notice never reaches
 * `actions.choose`.
 */
function Pill({ text }: { text: string }) {
  const { token } = useZuiTheme();
  return (
    <Box style={[styles.pill, { backgroundColor: token('bg2'), borderColor: token('border') }]}>
      <Text size={12} weight="semibold" tone="quiet">
        {text}
      </Text>
    </Box>
  );
}

/** Nothing but pictures and buttons: a phone's screen reader would pass by them, and nobody could answer or unsend them. */
const WORDLESS = ['photo', 'sticker', 'music', 'location'];

function Bubble(row: RowProps) {
  const { token } = useZuiTheme();
  const { message, own, sender, named, reactions, actions } = row;
  const { opened } = message;
  const kind = kindOf(message);
  // A sticker counts as bare only if it has a picture to show; without one it keeps the bubble, as
  // text would.
  const bare = isPing(kind) || (kind === 'sticker' && pictureOf(message) !== undefined);
  // Being one's own is not enough for light ink: an own ping has no accent behind it, and its
  // reactions keep the plain background.
  const onAccent = own && !bare;
  const fill = own
    ? { backgroundColor: token('accent') }
    : { backgroundColor: token('bg2'), borderWidth: 1, borderColor: token('border') };
  const isWordless = !message.isUnsent && WORDLESS.includes(kind);
  // Empty for all that has words of its own. That also settles the hint below: a named bubble
  // without a summary already holds its sender as text, so the name is not given twice.
  const summary = isWordless ? dotted(inReadersLanguage(messageSummary(message)), reactions) : '';
  return (
    <Tap
      words={summary}
      // The side and the colour tell the eye whose message it is.
      hint={named && !summary ? undefined : sender}
      onLongPress={() => actions.choose(message.id)}
      style={[styles.frame, !bare && [styles.bubble, fill], bare && (own ? styles.right : styles.left)]}
    >
      {named && (
        <Text size={12} weight="semibold" tone="quiet" style={styles.line}>
          {sender}
        </Text>
      )}
      {opened?.forwarded && (
        <Text size={11} tone={onAccent ? 'on-accent' : 'quiet'} style={styles.italic}>
          Forwarded
        </Text>
      )}
      {!!opened?.replyTo && <Quote {...row} onAccent={onAccent} />}
      <MessageContent {...row} />
      {reactions !== '' && (
        <Text
          size={15}
          tone="fg"
          // A red heart would be lost on the accent.
          style={onAccent && [styles.reactions, { backgroundColor: token('bg') }]}
        >
          {reactions}
        </Text>
      )}
    </Tap>
  );
}

/**
 * Stands wherever `replyTo` is set, even if the message it names is not loaded. Then `quoted` is
 * undefined, the press is disabled, and fixed words replace the name and the summary.
 */
function Quote({ quoted, quotedSender, actions, onAccent }: RowProps & { onAccent: boolean }) {
  const { token } = useZuiTheme();
  const summary = quoted && messageSummary(quoted);
  // Used both as a theme token for the border and as a tone for the text, so it must be a name
  // that each of them knows.
  const ink = onAccent ? 'on-accent' : 'accent';
  return (
    <Tap
      role="button"
      label={quoted ? `Replying to ${summary}` : 'Reply'}
      disabled={!quoted}
      onPress={() => quoted && actions.scrollTo(quoted.id)}
      style={[styles.quote, { borderColor: token(ink) }]}
    >
      <Text numberOfLines={1} size={12} weight="semibold" tone={ink} style={styles.line}>
        {quotedSender ?? 'Reply'}
      </Text>
      <Text
        numberOfLines={1}
        size={12}
        tone={onAccent ? 'on-accent' : 'quiet'}
        style={[styles.line, onAccent && styles.faded]}
      >
        {summary ?? 'Original message not loaded'}
      </Text>
    </Tap>
  );
}

/**
 * `useLeastWidth` repeats these numbers: 32 is the row's padding on both sides, 0.85 the frame's
 * greatest width, and 34 the bubble's padding and border on both sides. Change them together, or a
 * voice message may outgrow its bubble.
 */
const styles = StyleSheet.create({
  row: { paddingHorizontal: 16, paddingTop: 8 },
  left: { alignItems: 'flex-start' },
  right: { alignItems: 'flex-end' },
  pill: {
    alignSelf: 'center',
    marginVertical: 14,
    paddingHorizontal: 12,
    paddingVertical: 4,
    borderRadius: 14,
    borderWidth: 1,
  },
  frame: { maxWidth: '85%', gap: 6 },
  bubble: { borderRadius: 24, paddingVertical: 11, paddingHorizontal: 16 },
  quote: { maxWidth: '100%', borderLeftWidth: 3, paddingLeft: 8 },
  line: { alignSelf: 'flex-start', maxWidth: '100%' },
  reactions: {
    alignSelf: 'flex-start',
    overflow: 'hidden',
    borderRadius: 12,
    paddingVertical: 2,
    paddingHorizontal: 8,
  },
  italic: { fontStyle: 'italic' },
  faded: { opacity: 0.85 },
  time: { flexDirection: 'row', alignItems: 'center', gap: 4, marginTop: 3, paddingHorizontal: 6 },
});
