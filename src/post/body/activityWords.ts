/*
 * Turns a feed row into the words for activity headers and title cards, without drawing anything.
 * An event becomes a sentence in three parts, lead, bold and end, plus a line below it; a media
 * post gets a verb and a subtitle. Parts that don't apply are passed on as false, undefined or
 * empty text and joined by `dotted`. Sleep, naps and check-ins overlap with other tests, so the
 * order of the checks matters.
 */
import { dotted } from '@/core/dotted';
import { setApart } from '@/design/sentence';
import { readingActivity } from '@/timeline/cards/bookStatus';
import { accountActivityTitle, type FeedRow } from '@/timeline/feedRow';
import { cityTime } from '@/timeline/sleep/cityZones';
import { isResting, sleepDuration, tallyOf } from '@/timeline/sleep/sleepWords';
import { PROFILE_PICTURE_KINDS } from './layouts';

/** No publication replaces these words. */
const say = (en: string, ar: string, arabic: boolean) => (arabic ? ar : en);

/**
 * Covers both halves of a sleep; `isResting` then tells the sleeping side from the waking one.
 */
const isSleepPost = ({ kind }: FeedRow) => kind === 'sleep_start' || kind === 'sleep_end';

function playTime(row: FeedRow, arabic: boolean): string {
  if (row.targetType !== 'game') return '';
  // A known length wins over the active flag: 95 minutes gives "Played 1h 35m" even while the
  // session runs. Zero or missing minutes give "Playing now" or nothing.
  const minutes = row.playSessionMinutes ?? 0;
  if (minutes <= 0) return row.playSessionActive ? say('Playing now', 'يلعب الحين', arabic) : '';
  const [h, m] = [Math.floor(minutes / 60), minutes % 60];
  // Zero hours or minutes are falsy and get filtered out, so 60 gives "Played 1h" and 45 gives
  // "Played 45m".
  const words = arabic ? ['لعب', h && `${h} س`, m && `${m} د`] : ['Played', h && `${h}h`, m && `${m}m`];
  return words.filter(Boolean).join(' ');
}

/**
 * Only an undefined rating is left out; a rating of 0 is still printed.
 */
const ratingOf = ({ rating }: FeedRow) => rating !== undefined && `★ ${rating}/10`;

/** The small line of the card that a thought carries about a title. */
export function targetMeta(row: FeedRow): string {
  // Season 2 alone gives "S2", and with episode 5 "S2E5". An episode without a season is not
  // shown.
  const { season, episode } = row;
  const part = season !== undefined && (episode === undefined ? `S${season}` : `S${season}E${episode}`);
  // The play time is asked for in English whatever the reader's language, since this function
  // takes no language.
  return dotted(playTime(row, false), row.targetSubtitle, part, row.releaseYear, ratingOf(row));
}

export function mediaVerb(row: FeedRow, arabic: boolean): string {
  // Trailing space is cut because the verb is returned on its own, without a title after it.
  if (row.targetType === 'book') return readingActivity(row.bookStatus, arabic).trimEnd();
  if (row.targetType === 'track') return say('Listening to', 'يسمع', arabic);
  if (row.targetType === 'game') return say('Playing', 'يلعب', arabic);
  return say('Watching', 'يشاهد', arabic);
}

export function mediaSubtitle(row: FeedRow, arabic: boolean): string {
  const { targetType, season, episode } = row;
  // Books and tracks stop here with their subtitle alone, so neither a year nor a rating is added.
  if (targetType === 'book' || targetType === 'track') return row.targetSubtitle ?? '';
  const isEpisode = targetType === 'episode';
  const hasSeason = season !== undefined;
  // An episode needs both numbers and omits the year; a show names its season only. A show in
  // season 3 from 2020 rated 8 passes on "Season 3", 2020 and "★ 8/10".
  return dotted(
    playTime(row, arabic),
    isEpisode &&
      hasSeason &&
      episode !== undefined &&
      (arabic ? `م${season} ح${episode}` : `S${season}E${episode}`),
    targetType === 'show' && hasSeason && (arabic ? `الموسم ${season}` : `Season ${season}`),
    !isEpisode && row.releaseYear,
    ratingOf(row),
  );
}

/**
 * The variants with a place end in a space because the bold place follows directly; those without
 * one must read as complete.
 */
function napLead(row: FeedRow, arabic: boolean): string {
  if (isResting(row)) {
    if (row.location) return say('Napping in ', 'غفوة في ', arabic);
    return say('Napping', 'غفوة', arabic);
  }
  if (row.location) return say('Up in ', 'صحى في ', arabic);
  return say('Back from a nap', 'خلصت الغفوة', arabic);
}

function leadAndBold(row: FeedRow, arabic: boolean): [lead: string, bold?: string] {
  const { kind, location, targetTitle } = row;
  // Account activity comes first and returns its own pair, so the tests below are skipped for it.
  const accountActivity = accountActivityTitle(row, arabic);
  if (accountActivity) return accountActivity;
  if (PROFILE_PICTURE_KINDS.includes(kind)) return ['', row.authorName];
  // Must precede the sleep kinds, or a nap of such a kind would read as a night's sleep. Likewise
  // `isCheckin` is tested before the target type.
  if (row.isNap) return [napLead(row, arabic), location];
  if (kind === 'sleep_start') return ['Sleeping in ', location];
  if (kind === 'sleep_end') return ['Awake in ', location];
  if (kind === 'travel_arrival') return ['Arrived in ', location];
  if (row.isCheckin) return ['At ', location];
  if (row.targetType === 'track') return ['Listening to ', targetTitle];
  return [row.targetType === 'game' ? 'Playing ' : 'Watching ', targetTitle];
}

function sentenceEnd(row: FeedRow, arabic: boolean): string {
  if (row.kind === 'avatar_changed') return ' updated their profile picture';
  if (row.kind === 'cover_changed') return ' updated their cover photo';
  // The local time needs a place, and the lookup may still find none; the sentence then ends after
  // the bold part.
  const time = isSleepPost(row) && row.location ? cityTime(row.location, row.createdAt) : null;
  if (!time) return '';
  if (row.isNap && arabic) return `، الوقت هناك ${setApart(time, true)}`;
  // Waking is the same for naps and nights; only the resting side tells them apart. A resting nap
  // reads "Napping in", the place, then ", Lay down at" and the time.
  const verb = !isResting(row) ? 'Woke up' : row.isNap ? 'Lay down' : 'Went down';
  return `, ${verb} at ${time} there.`;
}

/** What happened, in one sentence with a bold part. */
export function eventSentence(row: FeedRow, arabic: boolean): { lead: string; bold: string; end: string } {
  // Fills in for pairs that have only a lead and for a missing place or title, so `bold` is always
  // a string.
  const [lead, bold = ''] = leadAndBold(row, arabic);
  return { lead, bold, end: sentenceEnd(row, arabic) };
}

function sleepDetails(row: FeedRow, arabic: boolean): string {
  // While the sleep lasts there is no length or tally to tell.
  if (isResting(row)) return '';
  // For sleep posts the length is read out of the body text.
  const duration = sleepDuration(row.body);
  if (row.isNap)
    return duration ? (arabic ? `مدة الغفوة ${setApart(duration, true)}` : `napped for ${duration}`) : '';
  const sheep = tallyOf(row);
  // Either half may be missing: without a length the line is just the sheep, and without both it
  // is empty.
  return [duration && `slept for ${duration}`, sheep > 0 && `got ${sheep} sheep`].filter(Boolean).join(', ');
}

/** "now" and dates are no lengths of time. */
const ago = (age: string) => (/^\d/.test(age) ? `${age} ago` : age);

export function eventSubline(row: FeedRow, arabic: boolean): string {
  if (isSleepPost(row)) {
    // The age and the sleep details form one part joined by a dash, and the origin follows as a
    // separate one.
    return dotted([ago(row.age), sleepDetails(row, arabic)].filter(Boolean).join(' - '), row.originLabel);
  }
  if (row.kind === 'travel_arrival') return dotted(row.age, row.weather);
  // The release year displaces the age when there is one; a track shows its subtitle and neither
  // of the two.
  const first = row.targetType === 'track' ? row.targetSubtitle : (row.releaseYear ?? row.age);
  return dotted(first, row.isCheckin && row.originLabel);
}
