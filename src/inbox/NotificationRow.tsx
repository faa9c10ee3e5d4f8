/*
 * Draws one notification: an optional heading, the actor's picture, the sentence with its age and
 * excerpt, and a trailing mark. Touchables are nested: the row and the sentence open the
 * notification, the picture leads to the actor, and the buttons of a friend request answer it
 * through onRespond. The row keeps no state of its own; whether an answer is under way, given or
 * failed arrives in the props.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { ageLabel } from '@/core/time/age';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { startsRightToLeft } from '@/design/scripts';
import { english, setApart } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { directionProps } from '@/platform/text/textDirection';
import { Tap } from '@/platform/touch/tap';
import type { InboxEntry } from './listing';
import { MARK, TrailingMark, TypeBadge } from './marks';
import type { NotificationItem } from './notification';
import { openNotification } from './openNotification';
import { actorLabel, actorName, excerptOf, phraseOf } from './phrases';

/**
 * Notifications of these types show up to ten lines of their excerpt, the others two.
 */
const QUOTED_AT_LENGTH = ['comment', 'mention', 'tag'];

interface NotificationRowProps extends InboxEntry {
  /**
   * In milliseconds, like the parsed createdAt that the age is reckoned from.
   */
  now: number;
  /** The friend request whose answer is under way. */
  respondingId: string | null;
  /** Why this friend request could not be answered. */
  failure: string | null;
  /**
   * True accepts and false declines. Nothing is handed back: the outcome comes in later as
   * `accepted` or `failure`.
   */
  onRespond(item: NotificationItem, accept: boolean): void;
}

/**
 * memo compares the props one by one. As the list spreads each entry, a new entry around the same
 * item draws nothing again, but an onRespond made anew each time would redraw all rows.
 */
export const NotificationRow = memo(function NotificationRow(props: NotificationRowProps) {
  const { item, heading, now } = props;
  const { ar } = useCopy();
  // With a username, the picture's tap passes on that alone, without a link, which leaves
  // destinationOf only the profile: "maya" gives /profile/maya. Without one, the picture opens
  // what the row opens.
  const { actorUsername } = item;
  // The actor alone, for the picture and its label; actorLabel in the sentence also counts the
  // others, as in "Maya, Sami and 2 others".
  const name = actorName(item);
  // The direction of the sentence follows this phrase and not the language of the app: "followed
  // you" stays English for an Arabic reader and has to run from left to right. The name and the
  // age are set apart to match.
  const phrase = phraseOf(item, ar);
  // Not every phrase has its Arabic.
  const inArabic = startsRightToLeft(phrase);
  const excerpt = excerptOf(item);
  const open = () => openNotification(item);
  return (
    <View>
      {heading && (
        <Text role="heading" size={13} weight="bold" tone="quiet" style={styles.heading}>
          {heading}
        </Text>
      )}
      <Tap extra onPress={open} style={styles.row} pressedStyle={styles.pressed}>
        <Tap
          role="button"
          label={name}
          onPress={actorUsername ? () => openNotification({ actorUsername }) : open}
        >
          <ZuiAvatar
            name={name}
            imageUri={mediaUrl(item.actorAvatarUrl || item.actorImage)}
            metrics={{ size: MARK }}
          />
          <TypeBadge item={item} />
        </Tap>
        <View style={styles.words}>
          <Tap role="link" onPress={open} style={styles.sentence}>
            <Text
              {...directionProps(inArabic)}
              size={14}
              tone="fg"
              style={[styles.text, inArabic && styles.right]}
            >
              <Text size={14} weight="bold" tone="fg">
                {setApart(actorLabel(item), inArabic)}
              </Text>
              {` ${phrase} `}
              <Text size={12} tone="quiet">
                {setApart(ageLabel(Date.parse(item.createdAt), now), inArabic)}
              </Text>
            </Text>
            {!!excerpt && (
              <Text
                size={13}
                tone="quiet"
                numberOfLines={QUOTED_AT_LENGTH.includes(item.type) ? 10 : 2}
                style={styles.text}
              >
                {excerpt}
              </Text>
            )}
          </Tap>
          {item.type === 'friend_request' && <Answers {...props} />}
          {props.failure && (
            <Text aria-live="polite" size={13} tone="danger-ink" style={styles.text}>
              {props.failure}
            </Text>
          )}
        </View>
        <TrailingMark item={item} />
      </Tap>
    </View>
  );
});

/**
 * `accepted` has three values: undefined shows the buttons, true and false the outcome. It must be
 * compared with undefined, since a plain truth test would bring the buttons back after a refusal.
 */
function Answers({ item, accepted, respondingId, onRespond }: NotificationRowProps) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  // As high as the buttons, and like them no part of the row that opens: whoever taps on there means nothing else.
  if (accepted !== undefined)
    return (
      <Tap extra onPress={() => {}} style={styles.answered}>
        <Text aria-live="polite" size={14} weight="semibold" tone="fg" style={styles.text}>
          {accepted
            ? english("You're now friends with {name}.", { name: actorName(item) })
            : copy('Declined', 'رفضت الطلب')}
        </Text>
      </Tap>
    );
  // One answer at a time for the whole list: while one request is under way, the buttons of all
  // the others are disabled too, but only its own shows the dots.
  const disabled = respondingId !== null;
  return (
    // A phone hands a tap on a button that does not answer yet on to the row, which would open.
    <View onStartShouldSetResponder={() => true} style={[styles.answers, disabled && styles.waiting]}>
      <Tap
        role="button"
        label="Accept friend request"
        disabled={disabled}
        margin={4}
        onPress={() => onRespond(item, true)}
        style={[styles.answer, styles.accept, { backgroundColor: theme.token('accent') }]}
      >
        {respondingId === item.id ? (
          <Text size={14} tone="on-accent">
            …
          </Text>
        ) : (
          <Text translate size={14} weight="semibold" tone="on-accent">
            Accept
          </Text>
        )}
      </Tap>
      <Tap
        role="button"
        label="Decline friend request"
        disabled={disabled}
        margin={4}
        onPress={() => onRespond(item, false)}
        style={[styles.answer, { backgroundColor: theme.token('bg3') }]}
      >
        <Icon name="close" size={18} color={theme.token('fg2')} />
      </Tap>
    </View>
  );
}

/**
 * The 36 of `answer` and `answered` belong together, or the row would change its height once
 * answered; 18 is half of it and makes the decline button round. A sentence is at least as high as
 * the picture, so a single line stands centred beside it.
 */
const styles = StyleSheet.create({
  right: { textAlign: 'right', writingDirection: 'rtl' },
  heading: { paddingHorizontal: 16, paddingTop: 14, paddingBottom: 2 },
  row: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 10,
  },
  pressed: { opacity: 0.7 },
  words: { flex: 1, gap: 6 },
  sentence: { minHeight: MARK, justifyContent: 'center', alignItems: 'flex-start', gap: 2 },
  // In the browser a name or link without blanks would else reach beyond the screen.
  text: { maxWidth: '100%' },
  answers: { flexDirection: 'row', gap: 8 },
  answered: { minHeight: 36, justifyContent: 'center', alignItems: 'flex-start' },
  waiting: { opacity: 0.5 },
  answer: { minWidth: 36, height: 36, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
  accept: { minWidth: 92, paddingHorizontal: 16 },
});
