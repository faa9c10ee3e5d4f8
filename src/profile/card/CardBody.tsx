/*
 * Lays out what stands under the cover of the profile card: the name, a line of figures, a message
 * if there is one, the buttons and, for some previews, a footer and a corner menu. `cardModel`
 * decides which buttons there are and words the figures, so the components here only draw and pass
 * taps on. A relationship tap goes out through `card`, whose hook sends it, reloads and hands down
 * a new preview, from which everything is drawn again. The only state kept here is which of its
 * two texts the footer shows.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type AlertButton, alert, ask } from '@/design/controls/alert';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { copyText } from '@/platform/sharing/copyText';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { ProfileBadges } from '../marks';
import type { ProfilePreview, RelationshipAction } from '../profile';
import { buttonsOf, type CardButton, friendshipDates, friendsInCommon, statsLine } from './cardModel';
import { useMeasure } from './measure';
import type { Card } from './usePreview';

/**
 * The content above grows to fill whatever the footer leaves. In a window 400 wide the card's
 * lower part is at least 238 high, so 194 remain for names, figures and buttons.
 */
const FOOTER = 44;

/**
 * `preview` comes beside `card`, though `card` has one too: `card.preview` may be null or
 * withheld, while this one has been checked by the caller.
 */
interface CardBodyProps {
  preview: ProfilePreview;
  card: Card;
}

/** The lower half of a full card. */
export function CardBody({ preview, card }: CardBodyProps) {
  const measure = useMeasure();
  const { copy } = useCopy();
  // Zero friends in common still gets a footer; only a count that was not sent leaves it out.
  const hasFooter = !preview.isOwn && preview.mutualFriends !== undefined;
  return (
    <>
      <View
        style={[
          styles.content,
          { paddingHorizontal: measure('paddingHorizontal3'), gap: measure('spacing') },
        ]}
      >
        <View style={[styles.names, { gap: measure('spacing2') }]}>
          <View style={[styles.line, { gap: measure('spacing3') }]}>
            <Text
              role="heading"
              size={18}
              weight="semibold"
              tone="fg"
              numberOfLines={1}
              adjustsFontSizeToFit
              style={styles.shrinking}
            >
              {preview.name}
            </Text>
            <ProfileBadges profile={preview} />
          </View>
          {!!preview.username && <Text size={14} tone="quiet">{`@${preview.username}`}</Text>}
        </View>
        <Text size={14} tone="quiet" style={styles.centered}>
          {statsLine(preview, copy)}
        </Text>
        {!!card.message && (
          <Text role="alert" size={13} tone="accent" style={styles.centered}>
            {card.message}
          </Text>
        )}
        <Buttons preview={preview} card={card} />
      </View>
      {hasFooter && <Footer preview={preview} />}
      {!preview.isOwn && !preview.isBroadcast && <More preview={preview} card={card} />}
    </>
  );
}

function Buttons({ preview, card }: CardBodyProps) {
  const measure = useMeasure();
  const router = useRouter();
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const buttons = buttonsOf(preview);
  // Partial, because 'unfriend', 'block' and 'unblock' never come out of `buttonsOf`. A new kind
  // of button needs its words here, or it is drawn without any.
  const labels: Partial<Record<CardButton, string>> = {
    visit: copy('Visit', 'زيارة'),
    message: copy('Message', 'رسالة'),
    friend: copy('Add friend', 'أضف صديق'),
    cancel: copy('Requested', 'إلغاء الطلب'),
    accept: copy('Accept', 'قبول'),
    follow: preview.isFollowing ? copy('Following', 'إلغاء المتابعة') : copy('Follow', 'متابعة'),
  };

  // `replace` puts the profile where the card was, so going back from it does not lead to the card
  // again. The first two branches use up 'visit' and 'message', which leaves the last one a
  // relationship action that `change` can send.
  function press(button: CardButton) {
    // The profile asks for the code of a public figure.
    if (button === 'visit' || (button === 'friend' && preview.requiresFriendCode))
      router.replace({ pathname: '/profile/[handle]', params: { handle: preview.userId } });
    else if (button === 'message') card.openChat(preview.userId);
    else card.change(button);
  }

  // One value covers the whole row, since a button that comes or goes also moves its neighbours.
  // After a request is sent, "Add friend,Follow" becomes "Requested,Follow", and the row counts as
  // a new subject for taps.
  return (
    <TapSubject value={buttons.map((button) => labels[button]).join()}>
      <View style={[styles.line, styles.buttons, { gap: measure('spacing4') }]}>
        {buttons.map((button) => {
          // A preview without a friend status also gets the "Add friend" button, but in the quiet
          // look: the accent needs an explicit 'none'.
          const filled = button === 'friend' && preview.friendStatus === 'none';
          // Visiting sends nothing, so it stays open to taps while an action is under way.
          const disabled = card.busy && button !== 'visit';
          const look = {
            height: measure('frameHeight5'),
            backgroundColor: filled ? theme.token('accent') : theme.alpha('bg4', measure('opacity7')),
            opacity: disabled ? 0.5 : 1,
          };
          return (
            <Tap
              key={button}
              role="button"
              label={labels[button]}
              disabled={disabled}
              onPress={() => press(button)}
              style={[styles.button, look]}
              pressedStyle={styles.pressed}
            >
              <Text size={14} weight="semibold" tone={filled ? 'on-accent' : 'quiet'} numberOfLines={1}>
                {labels[button]}
              </Text>
            </Tap>
          );
        })}
      </View>
    </TapSubject>
  );
}

function More({ preview: { name = '', username, friendStatus }, card }: CardBodyProps) {
  const measure = useMeasure();
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const no = copy('Cancel', 'إلغاء');

  // Builds a menu entry that asks before it acts. `change` runs only after a yes; any falsy answer
  // ends the handler with nothing sent. `text` is both the entry in the menu and the yes of the
  // question, so the two agree.
  const parting = (action: RelationshipAction, text: string, title: string): AlertButton => ({
    text,
    style: 'destructive',
    onPress: async () => (await ask({ title, yes: text, no, destructive: true })) && card.change(action),
  });

  function open() {
    const choices: AlertButton[] = [];
    if (username) {
      choices.push({
        text: copy('Copy username', 'نسخ اسم المستخدم'),
        // A failed copy is swallowed, which keeps the rejection from going unhandled.
        onPress: () => copyText(username).catch(() => {}),
      });
    }
    // The way to end a friendship from the card: for friends `buttonsOf` returns just 'visit' and
    // 'message'.
    if (friendStatus === 'friends') {
      const question = copy('Remove this friend?', 'تبغى تشيله من الأصدقاء؟');
      choices.push(parting('unfriend', copy('Remove friend', 'شيل من الأصدقاء'), question));
    }
    // Offered whatever the friendship, since `CardBody` has already left this menu out for one's
    // own card and for broadcasts.
    choices.push(
      parting('block', copy('Block', 'حظر'), copy('Block this account?', 'تبغى تحظر هذا الحساب؟')),
    );
    alert(name, undefined, [...choices, { text: no, style: 'cancel' }]);
  }

  const place = {
    right: measure('paddingTrailing'),
    width: measure('frameWidth3'),
    height: measure('frameHeight3'),
  };
  return (
    <Tap role="button" label={copy('More', 'المزيد')} onPress={open} style={[styles.more, place]}>
      <Icon name="ellipsis-vertical" size={18} color={theme.token('fg3')} />
    </Tap>
  );
}

/** The friends in common or, where there are any, the friendship's dates; a tap switches between them. */
function Footer({ preview: { friendshipHistory: history, mutualFriends } }: { preview: ProfilePreview }) {
  const measure = useMeasure();
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const [showsFriends, setShowsFriends] = useState(false);
  // A string when the dates are to be shown, otherwise falsy, and then the count of friends takes
  // over, both in the text and in the icon. As `showsFriends` starts out false, a card with a
  // history opens on the dates.
  const dates = history && !showsFriends && friendshipDates(history);
  const hint = copy(
    "Switches between friends in common and the friendship's dates",
    'يبدّل بين الأصدقاء المشتركين وتاريخ الصداقة',
  );
  const band = {
    gap: measure('spacing5'),
    borderTopWidth: measure('frameHeight4'),
    borderTopColor: theme.token('border'),
    backgroundColor: theme.alpha('bg3', measure('opacity6')),
  };
  const dot = (bright: boolean) => (
    <View style={[styles.dot, { backgroundColor: theme.alpha('fg3', bright ? 1 : 0.3) }]} />
  );
  // Without a history there is nothing to switch to, so the band gives up its role, its hint and
  // its taps and is plain text.
  return (
    <Tap
      role={history ? 'button' : undefined}
      hint={history ? hint : undefined}
      disabled={!history}
      onPress={() => setShowsFriends(!showsFriends)}
      style={[styles.line, styles.footer, band]}
    >
      <Icon name={dates ? 'calendar' : 'people'} size={14} color={theme.token('fg3')} />
      <Text size={12} weight="semibold" tone="quiet">
        {dates || friendsInCommon(mutualFriends ?? 0, copy)}
      </Text>
      {history && (
        <View style={[styles.line, styles.dots]}>
          {dot(!showsFriends)}
          {dot(showsFriends)}
        </View>
      )}
    </Tap>
  );
}

/**
 * The top padding of 48 clears the portrait, which is 80 high and hangs 40 into this part, leaving
 * 8 between it and the name. `shrinking` lets a long name give way to the badges beside it, within
 * the full width that `line` allows.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingTop: 48 },
  names: { alignItems: 'center' },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', maxWidth: '100%' },
  shrinking: { flexShrink: 1 },
  centered: { textAlign: 'center' },
  buttons: { flexGrow: 1, paddingTop: 2, paddingBottom: 8 },
  button: { flex: 1, borderRadius: 99, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.7 },
  more: { position: 'absolute', top: 6, alignItems: 'center', justifyContent: 'center' },
  footer: { height: FOOTER },
  dots: { gap: 3 },
  dot: { width: 4, height: 4, borderRadius: 2 },
});
