/*
 * Draws the card for a moment: author, a lead with a bold subject, an optional second line,
 * artwork and reactions, with a social bubble beneath. ActivityCard first asks
 * accountActivityTitle for account news, and only when there is none does subjectOf word the row
 * as a check-in, a book or another title. The same news value then settles the second line, the
 * title link, the artwork and the caption, so these parts agree with each other. A press on the
 * card opens the post, while a new friend's name and the title have presses of their own.
 */
import { StyleSheet } from 'react-native';
import { useAppearance } from '@/design/appearance';
import { font } from '@/design/fonts';
import { Glyph } from '@/design/icons/Glyph';
import { setApart } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { SongArtworkPreview } from '@/media/SongPreview';
import { Picture } from '@/platform/pictures/picture';
import { lineWithEnd } from '@/platform/text/lineEnd';
import { directionProps } from '@/platform/text/textDirection';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { AuthorNode } from '../atoms/AuthorNode';
import { ReactionPill } from '../atoms/ReactionPill';
import { isRightToLeft } from '../direction';
import { accountActivityTitle, type FeedRow, type RowActions } from '../feedRow';
import { AVATAR_INSET, CARD_START, G, measured } from '../geometry';
import { SocialBubble } from '../social/SocialBubble';
import { checkinPlace, titleDetails } from './activityTexts';
import { readingActivity } from './bookStatus';
import { TitleLink } from './TitleLink';

/** The card reaches a little towards the edge, so that its pressed state surrounds the avatar. */
const OUT = 4;

/**
 * paddingLeft adds OUT to undo the card's negative margin: the card starts 4 further out, yet the
 * avatar stays at AVATAR_INSET.
 */
const look = measured(() =>
  StyleSheet.create({
    line: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: AVATAR_INSET + OUT,
      paddingRight: G.thoughtPillInset,
    },
    title: {
      flex: 1,
      minHeight: G.node,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      marginLeft: G.badgeOverhang + G.tailReach + G.cardTextInset,
      marginRight: G.pillGap,
    },
  }),
);

function Artwork({ row }: { row: FeedRow }) {
  const { token } = useZuiTheme();
  // A song goes to its own preview, which needs strings, so a missing title or artist is passed as
  // ''.
  if (row.targetType === 'track') {
    return (
      <SongArtworkPreview
        id={row.id}
        title={row.targetTitle ?? ''}
        artist={row.targetSubtitle ?? ''}
        artwork={row.artwork}
        size={36}
        borderRadius={6}
      />
    );
  }
  // An empty artwork string counts as none, and the film glyph then stands on the tinted square.
  return (
    <Box style={[styles.artwork, { backgroundColor: token('bg3') }]}>
      {row.artwork ? (
        <Picture keepsFoot uri={row.artwork} style={styles.picture} />
      ) : (
        <Glyph name="film" size={15} color={token('fg3')} />
      )}
    </Box>
  );
}

/** What the row is about, behind the words that lead to it. */
function subjectOf(row: FeedRow, arabic: boolean): [lead: string, subject: string] {
  // The check-in is tested first, so a row that also has a target title still reads as a place.
  // The lead carries its own trailing blank because nothing is put between the two parts: 'Gym'
  // gives 'at ' and 'Muscle factory'.
  if (row.isCheckin) return ['at ', checkinPlace(row.location)];
  // Only a book gets a verb here; other targets have an empty lead and begin with the title
  // itself.
  return [row.targetType === 'book' ? readingActivity(row.bookStatus, arabic) : '', row.targetTitle ?? ''];
}

export interface ActivityCardProps {
  row: FeedRow;
  actions: RowActions;
  /**
   * Worked out by TimelineRowView from body, tags and feeling. Account news ignores it and shows
   * no caption.
   */
  hasCaption: boolean;
}

/** What somebody watches, hears, reads or plays, where they are, and news of their account. */
export function ActivityCard({ row, actions, hasCaption }: ActivityCardProps) {
  const { token } = useZuiTheme();
  const arabic = useAppearance().locale === 'ar';
  const { line, title } = look();
  // A pair of lead and subject, or nothing. A pair is truthy even when its strings are empty, so
  // the tests on news below ask only whether there is one.
  const news = accountActivityTitle(row, arabic);
  // Without a handle the subject stays plain text, as there is no profile to open.
  const friend = row.kind === 'friendship_started' ? row.friendHandle : undefined;
  const [lead, subject] = news ?? subjectOf(row, arabic);
  // News shows its age. Elsewhere || lets an empty subtitle, not just a missing one, fall through
  // to titleDetails, which may give 'S2E5 · 2021 · ★ 8/10'.
  const second = news ? row.age : row.targetSubtitle || titleDetails(row);

  // Direction is judged over lead and subject together, for the line and for setApart alike, so
  // the two cannot disagree when a verb and a title use different scripts. A check-in drops the
  // title link, the second line and the artwork even if the row has data for them.
  return (
    <Tap onPress={() => actions.openPost(row.id)} style={styles.card} pressedStyle={styles.pressed}>
      <Box style={line}>
        <AuthorNode row={row} actions={actions} />
        <TitleLink title={news || row.isCheckin ? undefined : row.title} style={title}>
          <Box style={styles.texts}>
            <Text
              {...directionProps(isRightToLeft(lead + subject))}
              numberOfLines={1}
              style={[styles.main, lineWithEnd.line, { color: token('fg') }]}
            >
              {lead}
              <Text
                role={friend ? 'link' : undefined}
                onPress={friend ? () => actions.openProfile(friend) : undefined}
                style={[styles.strong, lineWithEnd.end]}
              >
                {setApart(subject, isRightToLeft(lead + subject))}
              </Text>
            </Text>
            {!row.isCheckin && !!second && (
              <Text numberOfLines={1} tone="quiet" style={styles.second}>
                {second}
              </Text>
            )}
          </Box>
          {!news && !row.isCheckin && <Artwork row={row} />}
        </TitleLink>
        <ReactionPill row={row} actions={actions} />
      </Box>
      <SocialBubble
        row={row}
        actions={actions}
        caption={!news && hasCaption}
        leading={CARD_START + OUT}
        topSpacing={G.activityBubbleGap}
        night
      />
    </Tap>
  );
}

/**
 * The margin of -OUT belongs with the two places that add OUT back, the line's paddingLeft and the
 * social bubble's leading. All three must change together or the avatar and the bubble shift
 * sideways.
 */
const styles = StyleSheet.create({
  card: { marginLeft: -OUT },
  pressed: { opacity: 0.9 },
  texts: { flex: 1, gap: 2 },
  main: { ...font(13), textAlign: 'left' },
  strong: font(13, 'bold'),
  second: { ...font(10), textAlign: 'left' },
  artwork: {
    width: 32,
    height: 32,
    borderRadius: 6,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  picture: { width: 32, height: 32 },
});
