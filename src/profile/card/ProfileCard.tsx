/*
 * Shows one person's card over the current screen, with the cover above and the details below.
 * `usePreview` loads the person and supplies the actions; this component decides whether the
 * preview may be shown in full or gives way to a small view for loading, failure and withheld
 * profiles. All sizes follow from one width. An enlarged avatar can lie over the card, and the
 * close button then closes that first.
 */
import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { mediaUrl, sizedImage } from '@/core/mediaUrls';
import { useSession } from '@/core/session';
import { useGoBack } from '@/core/shell/goBack';
import { Action } from '@/design/controls/Action';
import { Cover } from '@/design/controls/Cover';
import { Icon } from '@/design/controls/Icon';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { CardBody } from './CardBody';
import { CardPortrait } from './CardPortrait';
import { useMeasure } from './measure';
import { type Card, usePreview } from './usePreview';

const black = (opacity: number) => `rgba(0, 0, 0, ${opacity})`;

/** One person at a glance, floating over the screen that opened it. */
export function ProfileCard({ handle }: { handle: string }) {
  const measure = useMeasure();
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const { userId } = useSession();
  const goBack = useGoBack();
  // Until the session has a user id, 'me' is passed on as it is.
  const card = usePreview(handle === 'me' && userId ? userId : handle);
  const [avatarOpen, setAvatarOpen] = useState(false);
  // A window 400 wide gives a card of 340; from about 494 upwards the limit of 420 holds.
  const width = Math.min(0.85 * useWindowDimensions().width, 420);
  // Null while loading, after a failure and for an obscured preview alike. Read the person's
  // details from here and not from `card.preview`, or a withheld profile shows through.
  const shown = card.preview?.obscured ? null : card.preview;
  const cover = sizedImage(mediaUrl(shown?.coverUrl), width);
  // The overlay and the close button both go by this value, not by `avatarOpen`. Where no picture
  // comes of it, the button closes the card at the first tap.
  const enlarged = avatarOpen ? sizedImage(mediaUrl(shown?.avatarUrl), width) : undefined;

  const shape = { width, borderRadius: measure('cornerRadius') };
  // Height of the cover and least height of the part below: 238 each for a width of 340.
  const half = 0.7 * width;
  const closeButton = {
    top: measure('padding'),
    right: measure('padding'),
    width: measure('frameWidth'),
    height: measure('frameHeight'),
    backgroundColor: black(measure('opacity5')),
  };
  // Order matters among the children: the enlarged avatar comes after both halves and so covers
  // them, and the close button comes last to stay within reach above it.
  return (
    <Cover
      form="card"
      inScreen
      label={card.preview?.name}
      beside={copy('Close profile', 'إغلاق الملف')}
      dim={measure('opacity')}
      onClose={goBack}
      style={[styles.card, shape, { backgroundColor: theme.token('bg2') }]}
    >
      <View
        style={[styles.cover, { height: half, backgroundColor: theme.alpha('accent', measure('opacity3')) }]}
      >
        {cover && <Picture uri={cover} style={{ width, height: half }} />}
      </View>
      {/* It grows where a narrow window, large text or a message would push the buttons into the footer. */}
      <View style={{ minHeight: half }}>
        {shown ? (
          <>
            <CardBody preview={shown} card={card} />
            <CardPortrait preview={shown} onEnlarge={() => setAvatarOpen(true)} />
          </>
        ) : (
          <SmallView {...card} />
        )}
      </View>
      {enlarged && (
        <Tap
          role="button"
          label={copy('Close avatar preview', 'إغلاق معاينة الصورة')}
          onPress={() => setAvatarOpen(false)}
          style={styles.enlarged}
        >
          <Picture uri={enlarged} style={{ width: width - 40, height: width - 40, borderRadius: 32 }} />
        </Tap>
      )}
      <Tap
        role="button"
        label={copy('Close', 'إغلاق')}
        onPress={enlarged ? () => setAvatarOpen(false) : goBack}
        margin={7}
        style={[styles.close, closeButton]}
      >
        <Icon name="close" size={18} color="#FFFFFF" />
      </Tap>
    </Cover>
  );
}

/** While the person is not known, or is withheld. */
function SmallView({ preview, message, busy, load, change }: Card) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  // With neither preview nor message it is still loading. A message without a preview can be
  // retried, and `load` clears the message, which brings the loading bar back. With a withheld
  // preview the message comes from a failed action, such as unblocking, so no reload is offered.
  return (
    <View style={styles.small}>
      {!!message && <Notice message={message} retry={preview ? undefined : load} />}
      {preview && (
        <Text size={14} tone="quiet">
          {copy('Profile unavailable', 'الملف مو متاح')}
        </Text>
      )}
      {preview?.canUnblock && (
        <Action label={copy('Unblock', 'فك الحظر')} disabled={busy} onPress={() => change('unblock')} />
      )}
      {!preview && !message && (
        <View
          accessible
          role="progressbar"
          aria-label={copy('Loading profile', 'جاري تحميل الملف')}
          style={[styles.loading, { backgroundColor: theme.alpha('fg', 0.09) }]}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  /** In the half of a divided screen it makes room for the buttons. */
  cover: { flexShrink: 1, overflow: 'hidden' },
  card: { overflow: 'hidden' },
  small: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 14 },
  enlarged: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: black(0.82),
  },
  close: { position: 'absolute', borderRadius: 99, alignItems: 'center', justifyContent: 'center' },
  loading: { width: 120, height: 18, borderRadius: 10 },
});
