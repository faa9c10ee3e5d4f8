/*
 * Tells what happened to a person: joining, arriving somewhere, a changed picture, a birthday or a
 * coming prayer. SystemEvent lays out the block and places the reaction pill, while EventText
 * chooses the words by row.kind. Kinds in PHOTO_EVENTS make the whole block pressable and centre
 * the pill; TimelineRowView reads the same set to add a social bubble.
 */
import { StyleSheet } from 'react-native';
import { dotted } from '@/core/dotted';
import { useAppearance } from '@/design/appearance';
import { font } from '@/design/fonts';
import { translated } from '@/design/publication/store';
import { english, setApart } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { ReactionPill } from '../atoms/ReactionPill';
import type { FeedRow, RowActions } from '../feedRow';
import { G, measured } from '../geometry';

/**
 * Each kind here has its own case in EventText. One added without a case would reach the default
 * branch and be worded as a prayer time.
 */
export const PHOTO_EVENTS: ReadonlySet<string> = new Set(['avatar_changed', 'cover_changed']);

/**
 * The pill is absolute and takes no room in the layout, so the block's right padding reserves its
 * width, inset and gap. Without that, long text would run beneath it.
 */
const look = measured(() =>
  StyleSheet.create({
    block: {
      flex: 1,
      minHeight: G.node,
      justifyContent: 'center',
      paddingLeft: G.cardTextInset,
      paddingRight: G.pillWidth + G.thoughtPillInset + G.pillGap,
    },
    pill: { position: 'absolute', right: G.thoughtPillInset, top: 0 },
    centredPill: { position: 'absolute', right: G.thoughtPillInset, top: (G.node - G.pillHeight) / 2 },
  }),
);

/** What a day brings, in one sentence behind the name. */
const sentence = ({ kind, location = '' }: FeedRow): string => {
  // Whatever is not a birthday is worded as a prayer, with Maghrib for each kind other than
  // ramadan_fajr. A kind that needs other words has to be caught in EventText's switch before it
  // gets here.
  if (kind === 'birthday') return 'is having a birthday';
  const prayer = kind === 'ramadan_fajr' ? 'Fajr' : 'Maghrib';
  return english('{prayer} is in 30 minutes in {location}', { prayer, location });
};

function EventText({ row, actions }: { row: FeedRow; actions: RowActions }) {
  const { token } = useZuiTheme();
  const { locale } = useAppearance();
  const main = { color: token('fg') };
  const meta = { color: token('quiet') };
  // The id is preferred and the handle is the fallback. With neither, the name is drawn without a
  // link.
  const author = row.authorId ?? row.authorHandle;
  // Built once for the 'joined' and default branches; the other cases leave the name out.
  const name = (
    <Text
      role={author ? 'link' : undefined}
      onPress={author ? () => actions.openProfile(author) : undefined}
      style={[styles.name, main]}
    >
      {setApart(row.authorName, false)}
    </Text>
  );
  switch (row.kind) {
    case 'joined':
      return (
        <Text numberOfLines={1} style={[styles.main, main]}>
          {name} joined <Text style={styles.product}>{translated('Zemb', locale)}</Text>
        </Text>
      );
    // The second line joins age and weather, and is left out when dotted has nothing to join and
    // returns ''.
    case 'travel_arrival': {
      const details = dotted(row.age, row.weather);
      return (
        <>
          <Text numberOfLines={2} style={[styles.main, main]}>
            Arrived in <Text style={styles.name}>{setApart(row.location ?? '', false)}</Text>
          </Text>
          {details !== '' && <Text style={[styles.meta, meta]}>{details}</Text>}
        </>
      );
    }
    case 'avatar_changed':
    case 'cover_changed':
      return (
        <Text numberOfLines={2} style={[styles.main, styles.name, main]}>
          {row.kind === 'avatar_changed' ? 'updated their profile picture' : 'updated their cover photo'}
        </Text>
      );
    default:
      return (
        <>
          <Text tone="quiet" style={styles.day}>
            {name} {sentence(row)}
          </Text>
          <Text style={[styles.day, meta]}>
            {row.authorHandle ? `@${row.authorHandle} · ${row.age}` : row.age}
          </Text>
        </>
      );
  }
}

/** Something that happened to a person, told beside their avatar. */
export function SystemEvent({ row, actions }: { row: FeedRow; actions: RowActions }) {
  const { block, pill, centredPill } = look();
  const aboutPhoto = PHOTO_EVENTS.has(row.kind);
  // EventText returns fragments, so its texts are direct children of this block and the gap of 4
  // falls between them. A travel arrival keeps its two lines together without it.
  const style = [block, row.kind !== 'travel_arrival' && styles.apart];
  const content = (
    <>
      <EventText row={row} actions={actions} />
      <ReactionPill row={row} actions={actions} style={aboutPhoto ? centredPill : pill} />
    </>
  );
  return aboutPhoto ? (
    <Tap onPress={() => actions.openPost(row.id)} style={style}>
      {content}
    </Tap>
  ) : (
    <Box style={style}>{content}</Box>
  );
}

const styles = StyleSheet.create({
  apart: { gap: 4 },
  main: font(13),
  name: { fontWeight: '700' },
  product: font(13, 'semibold'),
  meta: { ...font(10), writingDirection: 'ltr' },
  day: font(10.8),
});
