/*
 * Lays out the top of a profile from the cover up to the action row, with ProfileBar floating
 * above. Two facts about the profile steer it. A memorial drops the bio, the chips and the action
 * row and shows its label, while the counters stay. On one's own profile the action row gives way
 * to taps on the status and the portrait, and the portrait opens PhotoMenu. The props are passed
 * on whole to ActionRow and ProfileBar, so their callbacks lead straight to the screen. The cover
 * is positioned absolutely and comes before the content, which therefore paints over it.
 */
import { useContext, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { mediaUrl, PHONE_WIDTH, sizedImage } from '@/core/mediaUrls';
import { MemorialLabel } from '@/core/seals';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { useCopy } from '@/design/copy';
import { ON_PICTURE } from '@/design/onPicture';
import { useMeasures } from '@/design/publication/store';
import { Text } from '@/design/Text';
import { TextSettingsContext } from '@/design/textSettings';
import { useZuiTheme } from '@/design/theme';
import { Art } from '@/platform/pictures/art';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { StatusBar } from '@/platform/views/statusBar';
import { ringColor } from '@/timeline/atoms/kindBadge';
import type { AuthorRing } from '@/timeline/feedRow';
import { Crown, FanSeal, isStaff, MoodFace, ProfileBadges } from '../marks';
import { type Profile, teamsOf } from '../profile';
import { useOpenSection } from '../ways';
import { ActionRow, type ActionRowProps } from './ActionRow';
import { Chips } from './Chips';
import { countersOf } from './facts';
import { PhotoMenu } from './PhotoMenu';
import { OWN_BAR_REACH, ProfileBar, type ProfileBarProps } from './ProfileBar';

const BUILT_IN_COVER = require('../../../assets/cover.jpg');
const AVATAR = 88;
/**
 * Below `least` the bubble gives up its place beside the bar and moves under it; `most` caps it in
 * either place.
 */
const BUBBLE_WIDTH = { least: 130, most: 150 };
const BESIDE_BUBBLE = 8;
/**
 * Centred over the portrait the crown would start at (88 − 49) / 2 = 19.5. The style takes off
 * another 28, which puts it at −8.5, past the portrait's left edge.
 */
const CROWN_WIDTH = 49;
/** "In Inner Circles" in text of scale 1, once it has shrunk as far as a label may. */
const LONGEST_LABEL = 60;
/** So far counters and buttons reach into the room at the sides. */
const ROWS_BEYOND = 14;

const useMeasure = () => useMeasures('people', 'profileScreen');

export interface ProfileHeaderProps extends ActionRowProps, ProfileBarProps {
  /** When the profile was fetched: ages are told as of then. */
  now: number;
  /** Whether the houses are shown by their crests. */
  crests: boolean;
  onStatus(): void;
}

/** The top of a profile, on its cover. It asks the server nothing: every step is its screen's. */
export function ProfileHeader(props: ProfileHeaderProps) {
  const measure = useMeasure();
  const { profile, now, onStatus } = props;
  const { name = '', username, bio, memorial, isOwn } = profile;
  const insets = useSafeAreaInsets();
  // Only the owner can set this to true, since the portrait is disabled for others, and PhotoMenu
  // is mounted only on one's own profile.
  const [photoMenuOpen, setPhotoMenuOpen] = useState(false);
  return (
    <View
      style={[
        styles.header,
        {
          paddingTop: insets.top + measure('paddingTop2'),
          paddingBottom: measure('paddingBottom'),
          paddingHorizontal: measure('paddingHorizontal2'),
          marginBottom: measure('paddingBottom2'),
        },
      ]}
    >
      <StatusBar style="light" />
      <Cover profile={profile} />
      <Status profile={profile} onPress={onStatus} />
      <Portrait profile={profile} onPress={() => setPhotoMenuOpen(true)} />
      <View style={styles.nameLine}>
        <Text
          role="heading"
          level={1}
          size={16}
          weight="bold"
          numberOfLines={1}
          style={[styles.ink, styles.name]}
        >
          {name}
        </Text>
        <ProfileBadges profile={profile} />
        {teamsOf(profile).map((team) => (
          <FanSeal key={team} name={team} />
        ))}
      </View>
      {!!username && <Text size={13} style={[styles.ink, styles.username]}>{`@${username}`}</Text>}
      {memorial && <MemorialLabel memorial={memorial} />}
      {!memorial && !!bio && (
        <Text size={14} style={[styles.ink, styles.bio]}>
          {bio}
        </Text>
      )}
      {!memorial && <Chips profile={profile} now={now} crests={props.crests} />}
      <Counters profile={profile} now={now} />
      {!memorial && !isOwn && (
        <View style={{ paddingTop: measure('paddingTop4'), marginHorizontal: -ROWS_BEYOND }}>
          <ActionRow {...props} />
        </View>
      )}
      <ProfileBar {...props} />
      {isOwn && (
        <PhotoMenu open={photoMenuOpen} onClose={() => setPhotoMenuOpen(false)} onStatus={onStatus} />
      )}
    </View>
  );
}

/**
 * The veil darkens whatever picture lies under it, so that the light text stays readable. For a
 * memorial the filter sits on the outer view and so takes in the picture and the veil together.
 * Touches pass through the whole cover.
 */
function Cover({ profile }: { profile: Profile }) {
  // Asks for the picture at phone width instead of its full size. Without a usable address the
  // built-in cover stands in.
  const cover = sizedImage(mediaUrl(profile.coverUrl), PHONE_WIDTH);
  return (
    <View pointerEvents="none" style={[styles.cover, profile.memorial && styles.mourned]}>
      {cover ? <Picture uri={cover} style={styles.picture} /> : <Art fills source={BUILT_IN_COVER} />}
      <View style={styles.veil} />
    </View>
  );
}

interface PieceProps {
  profile: Profile;
  /** Only one's own answers a tap. */
  onPress(): void;
}

/**
 * The room around the bubble keeps its minimum height when there is no text, so the portrait does
 * not move up on a profile without a status. An owner without one sets it through the photo menu,
 * because there is no bubble to tap.
 */
function Status({ profile: { asleep, statusText, isOwn }, onPress }: PieceProps) {
  const measure = useMeasure();
  const fill = useZuiTheme().token('bg2');
  // Sleep takes precedence: the status text stays hidden while `asleep` holds.
  const text = asleep ? 'snoring…' : statusText;
  // The bubble is centred, so the bar's reach of 104 and a gap of 8 are taken off on both sides,
  // though the wide group stands on one only. A window of 390 leaves 390 − 224 = 166, one of 360
  // leaves 136, and one of 320 leaves 96.
  const besideBar = useWindowDimensions().width - 2 * (OWN_BAR_REACH.inward + BESIDE_BUBBLE);
  // Only one's own bar has two buttons at the end, so other profiles skip this test and get the
  // full 150. On one's own, a window of 320 has 96 left, less than 130, and the bubble goes below
  // the bar.
  const isBelowBar = isOwn && besideBar < BUBBLE_WIDTH.least;
  // With 166 beside the bar the cap of 150 wins, with 136 the room does. Below the bar nothing
  // competes for the width, so the cap applies again.
  const maxWidth = isOwn && !isBelowBar ? Math.min(besideBar, BUBBLE_WIDTH.most) : BUBBLE_WIDTH.most;
  // Where the bubble has no room beside the bar, it begins below it.
  const paddingTop = isBelowBar ? Math.max(0, OWN_BAR_REACH.down + 2 - measure('paddingTop2')) : 0;
  // The bar and the header's padding both count from the safe area's top. Hence only the part of
  // 42 + 2 = 44 that the header's padding does not cover is added: a padding of 12 would leave 32,
  // and one above 44 adds nothing.
  return (
    <View style={[styles.statusRoom, { paddingTop }]}>
      {!!text && (
        <Tap
          role="button"
          label={isOwn ? 'Set status' : 'Status'}
          hint={text}
          disabled={!isOwn}
          onPress={onPress}
          style={[styles.bubble, { maxWidth, backgroundColor: fill }]}
        >
          <View style={[styles.tail, { backgroundColor: fill }]} />
          <Text size={12} tone="fg" numberOfLines={2} style={styles.centered}>
            {text}
          </Text>
        </Tap>
      )}
    </View>
  );
}

function Portrait({ profile, onPress }: PieceProps) {
  const measure = useMeasure();
  const theme = useZuiTheme();
  // One ring has to stand for several roles, so they are ranked: staff first, then verified
  // investors, then the donor tier.
  const ring = isStaff(profile)
    ? theme.token('accent')
    : ringColor(profile.verifiedInvestor ? 'investor' : (profile.donorTier as AuthorRing | undefined));
  // Half of this width is also the ring's inset, so the two change together.
  const ringWidth = measure('lineWidth');
  return (
    <Tap
      role="button"
      label={profile.isOwn ? 'Profile photo options' : 'Profile photo'}
      disabled={!profile.isOwn}
      onPress={onPress}
    >
      <ZuiAvatar
        name={profile.name ?? ''}
        imageUri={mediaUrl(profile.avatarUrl)}
        ring={ring}
        metrics={{ size: AVATAR, ringWidth, ringInset: ringWidth / 2 }}
      />
      <Crown seals={profile.seals} width={CROWN_WIDTH} place={styles.crown} />
      <MoodFace mood={profile.statusMood} size={24} />
    </Tap>
  );
}

/**
 * Spreads the counters over columns of equal width and works out beforehand how many lines they
 * need. A counter without a section is plain text: it has no role and no press handler.
 */
function Counters({ profile, now }: { profile: Profile; now: number }) {
  const measure = useMeasure();
  const openSection = useOpenSection(profile);
  const { ar } = useCopy();
  const counters = countersOf(profile, now, ar);
  const { textScale } = useContext(TextSettingsContext);
  // The row reaches 14 points into the padding on both sides through its negative margin, so that
  // much is given back to the room. A change to ROWS_BEYOND moves the margin and this sum
  // together.
  const room = useWindowDimensions().width - 2 * (measure('paddingHorizontal2') - ROWS_BEYOND);
  // Large text takes two lines of columns, of which neither is nearly empty.
  const lines = Math.ceil((counters.length * LONGEST_LABEL * textScale) / room);
  // Five counters at scale 1 in a room of 375 need 300 / 375, so one line and columns of 20%. At
  // scale 1.5 they need 450 / 375 = 1.2, so two lines of up to three columns, each a third wide.
  // The division cannot meet zero, because countersOf puts in the 'Thoughts' counter
  // unconditionally.
  const column = { width: `${100 / Math.ceil(counters.length / lines)}%` } as const;
  return (
    <View style={[styles.counters, { paddingTop: measure('paddingTop3') }]}>
      {counters.map(({ label, value, section }) => (
        <Tap
          key={label}
          role={section ? 'button' : undefined}
          onPress={section ? () => openSection(section) : undefined}
          style={[styles.counter, column]}
        >
          <Text size={17} weight="bold" style={styles.ink}>
            {value}
          </Text>
          <Text
            translate
            size={11}
            numberOfLines={1}
            adjustsFontSizeToFit
            minimumFontScale={0.7}
            style={styles.ink}
          >
            {label}
          </Text>
        </Tap>
      ))}
    </View>
  );
}

/**
 * The negative margin of `counters` has to match the one that Counters allows for in its room, or
 * the columns would be computed for another width than they get.
 */
const styles = StyleSheet.create({
  header: { alignItems: 'center' },
  cover: { position: 'absolute', inset: 0, overflow: 'hidden', backgroundColor: '#2A292E' },
  mourned: { filter: 'grayscale(1) brightness(0.45)' },
  picture: { width: '100%', height: '100%' },
  veil: { position: 'absolute', inset: 0, backgroundColor: 'rgba(0, 0, 0, 0.32)' },
  ink: { ...ON_PICTURE, textAlign: 'center' },
  centered: { textAlign: 'center' },
  statusRoom: { minHeight: 62, justifyContent: 'flex-end', paddingBottom: 10 },
  bubble: {
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 14,
    alignItems: 'center',
  },
  tail: {
    position: 'absolute',
    bottom: -4,
    width: 10,
    height: 10,
    borderRadius: 2,
    transform: [{ rotate: '45deg' }],
  },
  crown: { top: -16, left: (AVATAR - CROWN_WIDTH) / 2 - 28 },
  nameLine: { flexDirection: 'row', alignItems: 'center', gap: 5, marginTop: 10, maxWidth: '100%' },
  name: { flexShrink: 1 },
  username: { opacity: 0.85 },
  // In the browser a long word would else widen the page.
  bio: { marginTop: 6, maxWidth: '100%' },
  counters: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    alignSelf: 'stretch',
    rowGap: 8,
    marginHorizontal: -ROWS_BEYOND,
  },
  counter: { paddingHorizontal: 3, alignItems: 'center' },
});
