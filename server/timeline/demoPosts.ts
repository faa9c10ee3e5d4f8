/*
 * Holds the script of the demo timeline: who wrote what, how many hours ago, and who answered or
 * reacted. People are named by username and times are relative, so the data stays free of ids and
 * dates until `seedPosts` resolves both. Small builders fill in the details of pictures, songs,
 * titles and books from the app's own lists. They run while the module loads, and therefore stand
 * above the list that calls them. The flock and the passed-on post are kept outside the main list,
 * because the seeding adds each of them in a step of its own.
 */
import type { PostAudience, PostKind, ReactionKind } from '@/timeline/post';
import { artworkPath } from '../outside/artwork';
import { BOOKS } from '../outside/books';
import { TRACKS } from '../outside/songs';
import { stickerPath } from '../stickers/packs';
import type { PostDetails } from './posts';
import { findTarget } from './targets';

/**
 * A comment has no time of its own. The seeding derives it from the age of the post and the
 * comments before it, so the order in the list is the order in which people speak.
 */
export interface DemoComment {
  /**
   * A username that must be a key of the ids given to `seedPosts`. An unknown one is looked up as
   * undefined, and the type does not catch it.
   */
  by: string;
  text: string;
  /** Answers that stand under it. */
  answers?: DemoComment[];
}

/**
 * The place in the list does not date a post, `ago` does: the entry with 5.5 stands near the end
 * and still appears among the newer ones. If several posts are marked `passedOn`, the first in the
 * list is the one repeated.
 */
export interface DemoPost {
  /**
   * Also the author of every later part in `more`, as the seeding shares this value among them.
   */
  by: string;
  /** Hours before the first start. */
  ago: number;
  /**
   * Becomes the body of the first part alone. Posts that speak through their kind or picture, such
   * as a sticker or a birthday, leave it out.
   */
  text?: string;
  /**
   * Left out, it becomes 'post'. The parts in `more` are of that kind whatever stands here.
   */
  kind?: PostKind;
  /**
   * Applies to the whole thread, since the later parts take it over from the first.
   */
  audience?: PostAudience;
  /** Friends who read a post written for them alone. */
  readers?: string[];
  /**
   * Ids of people do not belong in here: the seeding sets `taggedUserIds` and `friendId` after
   * spreading these details, from `tagged` and `friend`, and so overwrites both even when those
   * are left out.
   */
  details?: PostDetails;
  /**
   * Usernames, turned into `taggedUserIds` in the same order. Left out, they give an empty list.
   */
  tagged?: string[];
  /**
   * A username that ends up as `friendId` in the details, as the post about a new friendship
   * needs. `seedPosts` does not befriend the two because of it.
   */
  friend?: string;
  /** Later parts of the same thread. */
  more?: string[];
  /**
   * Each one starts a pace after the last answer to the one before, so a long exchange under the
   * first comment pushes the second one later.
   */
  comments?: DemoComment[];
  /**
   * Usernames under each kind, in order of arrival: the third in a list reacts three paces after
   * the post. The count starts again with the next kind. Every reaction also records the post as
   * seen by that person, so the same name should not stand twice under one post.
   */
  reactions?: Partial<Record<ReactionKind, string[]>>;
  /** The post that `DEMO_REZEMB` repeats. */
  passedOn?: boolean;
  /**
   * Lets the friends tab collect the post for people who neither befriended nor follow its author.
   * The check of who may see it still applies, which is why the welcome post is also for everyone.
   */
  broadcast?: boolean;
}

/**
 * The first name is the main picture and the rest are extras: `photo('dunes', 'camp')` gives
 * dunes.webp as `imageUrl` and a list with camp.webp. A single name leaves that list empty, not
 * missing. Names go into the path unchecked, so each has to match a file in that folder.
 */
const photo = (...names: string[]): PostDetails => {
  const [imageUrl, ...extraImageUrls] = names.map((name) => `/uploads/demo/posts/${name}.webp`);
  return { imageUrl, extraImageUrls };
};

/**
 * Copies what the post shows of a track into its details, under the general target fields that
 * films, games and books use as well.
 */
const song = (id: string): PostDetails => {
  // The id must be in `TRACKS`. An unknown one throws on reading the title, and as the posts are
  // built on loading, the whole module then fails to load.
  const track = TRACKS.find((each) => each.id === id)!;
  return {
    targetType: 'track',
    targetId: id,
    targetTitle: track.title,
    targetArtist: track.artist,
    targetAlbum: track.album,
    targetReleaseDate: track.year,
    targetCoverUrl: artworkPath('songs', id),
  };
};

/**
 * Callers spread the result and add what belongs to the one post, such as a season or a rating. An
 * id that `findTarget` does not know throws here, just as with songs.
 */
export const titled = (targetType: 'movie' | 'show' | 'game', id: string): PostDetails => {
  const known = findTarget(targetType, id)!;
  // A show carries its id twice: `titled('show', '201')` sets both `targetId` and `showId` to
  // '201'. For films and games the spread of false adds nothing, so they have no `showId` key at
  // all.
  return {
    targetType,
    targetId: id,
    ...(targetType === 'show' && { showId: id }),
    targetTitle: known.title,
    targetReleaseDate: known.year,
    targetPosterPath: known.posterPath,
  };
};

/**
 * The authors go into `targetArtist`, the field that holds the musician for a song. The id has to
 * be in `BOOKS`, or reading the title throws.
 */
const book = (id: string): PostDetails => {
  const known = BOOKS.find((each) => each.id === id)!;
  // The release date is text in these details, so the year is converted here, while a track's year
  // is passed on as it is.
  return {
    targetType: 'book',
    targetId: id,
    targetTitle: known.title,
    targetArtist: known.authors,
    targetReleaseDate: String(known.year),
    targetCoverUrl: artworkPath('books', id),
  };
};

/**
 * Open to everyone because the search by name also finds people through this post, and for
 * strangers to a private profile it accepts only one with this audience. The newcomers at the end
 * of the list are spread by index: the first joined 100 hours ago, the second 130, the twelfth
 * 430.
 */
const joined = (by: string, ago: number): DemoPost => ({ by, ago, kind: 'joined', audience: 'everyone' });

/** Some days in the life of a circle of friends, newest first. */
export const DEMO_POSTS: DemoPost[] = [
  {
    by: 'maya_rose',
    ago: 0.2,
    text: 'The lemon tree on my balcony has exactly one lemon. I have named it Gerald.',
    comments: [
      { by: 'layla_n', text: 'Please tell me nobody is going to eat Gerald.' },
      {
        by: 'sami_waves',
        text: 'I know a very good recipe for Gerald.',
        answers: [{ by: 'maya_rose', text: 'Blocked.' }],
      },
    ],
    // None by those who sign in first: the tour points at this post's heart.
    reactions: { laugh: ['tariq_b', 'clara_mint', 'omar_dunes', 'yousef_q'], heart: ['hind_s'] },
  },
  {
    by: 'noura_k',
    ago: 0.7,
    text: 'قهوة العصر وهدوء البيت، ما أبي شي ثاني.',
    kind: 'photo',
    details: photo('coffee'),
    comments: [{ by: 'hind_s', text: 'وين عزيمتي؟' }],
    reactions: { heart: ['hind_s', 'layla_n', 'tariq_b'], smile: ['yousef_q'] },
  },
  {
    by: 'sami_waves',
    ago: 1.5,
    text: 'This one on the coast road, windows down.',
    details: song('goldenhour01'),
    reactions: { heart: ['maya_rose', 'clara_mint'] },
  },
  {
    by: 'omar_dunes',
    ago: 2.4,
    text: 'Three camels, one sunset and no signal. Perfect.',
    kind: 'photo',
    details: photo('dunes', 'camp'),
    tagged: ['yousef_q'],
    comments: [
      { by: 'yousef_q', text: 'أحلى كشتة هالشتاء' },
      { by: 'layla_n', text: 'Take me with you next time!' },
      { by: 'jonas_reed', text: 'Is that the tent that collapsed on us?' },
    ],
    reactions: {
      heart: ['yousef_q', 'layla_n', 'jonas_reed', 'noura_k', 'maya_rose'],
      shock: ['clara_mint'],
    },
  },
  {
    by: 'tariq_b',
    ago: 3.1,
    text: 'وش نطلب الليلة؟',
    details: { pollOptions: ['كبسة', 'بيتزا', 'سوشي'] },
    comments: [{ by: 'noura_k', text: 'كبسة، لا نقاش.' }],
    reactions: { laugh: ['noura_k'] },
  },
  {
    by: 'clara_mint',
    ago: 4,
    details: { ...titled('show', '201'), seasonNumber: 2, authorRating: 9 },
    text: 'One more episode, I said. Four episodes ago.',
    comments: [{ by: 'jonas_reed', text: 'Wait until you meet the aunt.' }],
    reactions: { laugh: ['jonas_reed', 'layla_n'] },
  },
  {
    by: 'hind_s',
    ago: 5,
    kind: 'voice_note',
    text: 'اسمعوا اللحن اللي علق براسي من الصبح',
    details: { voiceNoteUrl: '/uploads/demo/clips/hum.m4a', voiceNoteDurationMs: 5600 },
    reactions: { heart: ['noura_k'], smile: ['sami_waves', 'tariq_b'] },
  },
  {
    by: 'jonas_reed',
    ago: 6,
    kind: 'sleep_start',
    details: { location: 'London' },
    reactions: { sheep: ['layla_n', 'clara_mint', 'omar_dunes', 'maya_rose', 'sami_waves'] },
  },
  {
    by: 'layla_n',
    ago: 7,
    text: 'Thoughts on moving house, part one: you own more cables than you think.',
    more: ['Part two: none of them fit anything you own.', 'Part three: you will keep them all the same.'],
    reactions: { laugh: ['maya_rose', 'jonas_reed', 'tariq_b', 'clara_mint'] },
    comments: [{ by: 'tariq_b', text: 'I feel seen.' }],
  },
  {
    by: 'yousef_q',
    ago: 8,
    kind: 'sticker',
    details: { imageUrl: stickerPath('tent'), stickerPackId: 'desert' },
    reactions: { heart: ['omar_dunes'] },
  },
  {
    by: 'maya_rose',
    ago: 9,
    kind: 'video',
    text: 'Four seconds of holiday.',
    details: {
      imageUrl: '/uploads/demo/clips/voyage.webp',
      videoUrl: '/uploads/demo/clips/voyage.mp4',
      videoDurationMs: 4000,
    },
    reactions: { heart: ['sami_waves', 'layla_n', 'hind_s'] },
  },
  {
    by: 'noura_k',
    ago: 10,
    kind: 'sleep_end',
    text: 'Woke up after 7h 30m — got 6 sheep',
    details: { location: 'Riyadh' },
    reactions: { smile: ['hind_s'] },
  },
  {
    by: 'tariq_b',
    ago: 12,
    text: 'الكورنيش قبل الزحمة',
    details: { location: 'كورنيش الدمام', locationIsCheckin: true },
    reactions: { smile: ['yousef_q', 'omar_dunes'] },
  },
  {
    by: 'jonas_reed',
    ago: 14,
    details: { ...titled('game', '301'), playSessionActive: false, playSessionMinutes: 95 },
    text: 'My caravan now has a library and no wheels.',
    comments: [{ by: 'sami_waves', text: 'Priorities.' }],
    reactions: { laugh: ['sami_waves', 'clara_mint'] },
  },
  {
    by: 'layla_n',
    ago: 16,
    kind: 'character_quote',
    text: 'You cannot fold a storm, but you can fold a boat.',
    details: { ...titled('movie', '106'), characterName: 'Grandfather' },
    reactions: { heart: ['maya_rose', 'noura_k'] },
  },
  {
    by: 'clara_mint',
    ago: 19,
    kind: 'travel_arrival',
    details: { location: 'Istanbul', title: '9° · A few clouds' },
  },
  {
    by: 'hind_s',
    ago: 20,
    text: 'خلصته وأنا أبكي في المطبخ. اقروه.',
    details: { ...book('cityofwells'), bookStatus: 'finished', authorRating: 10 },
    comments: [{ by: 'layla_n', text: 'حطيته بالقائمة!' }],
    reactions: { sad: ['noura_k'], heart: ['layla_n'] },
  },
  { by: 'omar_dunes', ago: 22, kind: 'friendship_started', friend: 'clara_mint' },
  {
    by: 'sami_waves',
    ago: 25,
    kind: 'photo',
    text: 'Office for today.',
    details: photo('sea'),
    audience: 'everyone',
    reactions: {
      shock: ['jonas_reed'],
      heart: ['maya_rose', 'layla_n', 'omar_dunes', 'hind_s', 'clara_mint'],
    },
    comments: [{ by: 'jonas_reed', text: 'Mine has a printer. It is broken.' }],
  },
  {
    by: 'maya_rose',
    ago: 28,
    text: 'That ending! Call me the minute you have seen it.',
    details: { ...titled('movie', '101'), authorRating: 8 },
    reactions: { shock: ['layla_n', 'clara_mint'] },
  },
  {
    by: 'jonas_reed',
    ago: 29,
    kind: 'photo',
    text: 'Guess who moved in with me. The answer is in the picture.',
    details: { ...photo('cat'), spoiler: true },
    reactions: { heart: ['clara_mint', 'maya_rose'] },
  },
  {
    by: 'maya_rose',
    ago: 30,
    text: 'A good friend is somebody who says "five more minutes" and orders another pot of tea.',
    passedOn: true,
    reactions: { heart: ['sami_waves', 'noura_k', 'layla_n'] },
  },
  {
    by: 'noura_k',
    ago: 31,
    text: 'سهرة بنات الخميس، مين جاية؟',
    audience: 'girls_only',
    comments: [
      { by: 'hind_s', text: 'أنا والحلا علي' },
      { by: 'layla_n', text: 'Me!' },
    ],
    reactions: { heart: ['hind_s', 'layla_n', 'maya_rose'] },
  },
  {
    by: 'omar_dunes',
    ago: 33,
    text: 'Football on Friday. Bring the good goalkeeper gloves this time.',
    audience: 'men_only',
    comments: [{ by: 'sami_waves', text: 'Those were oven gloves.' }],
    reactions: { laugh: ['tariq_b', 'sami_waves', 'yousef_q'] },
  },
  { by: 'yousef_q', ago: 35, kind: 'cover_changed', details: photo('mountains') },
  {
    by: 'layla_n',
    ago: 38,
    kind: 'photo',
    text: 'For the inner circle only: the new flat, before anybody tidies up.',
    audience: 'inner_circle',
    details: photo('balcony', 'cat'),
    reactions: { heart: ['maya_rose', 'noura_k'] },
  },
  {
    by: 'jonas_reed',
    ago: 41,
    text: 'Listening to this on the night bus makes the night bus bearable.',
    details: song('neonrain0006'),
    reactions: { smile: ['clara_mint'] },
  },
  { by: 'tariq_b', ago: 44, kind: 'staff_joined' },
  {
    by: 'clara_mint',
    ago: 47,
    kind: 'photo',
    text: 'Rain, but make it pretty.',
    details: { ...photo('rain'), feeling: 'smile' },
    reactions: { heart: ['jonas_reed', 'maya_rose'] },
  },
  { by: 'sami_waves', ago: 50, kind: 'birthday', reactions: { heart: ['layla_n', 'omar_dunes'] } },
  {
    by: 'hind_s',
    ago: 52,
    text: 'الضباب اليوم في أبها كأن الجبل لابس شال.',
    kind: 'photo',
    details: photo('mountains'),
    reactions: { heart: ['noura_k', 'tariq_b', 'yousef_q', 'layla_n'] },
    comments: [{ by: 'omar_dunes', text: 'What a view!' }],
  },
  {
    by: 'sami_waves',
    ago: 55,
    text: 'A surprise for Layla on Saturday. Say nothing.',
    audience: 'lock',
    readers: ['maya_rose', 'omar_dunes', 'noura_k'],
    comments: [{ by: 'maya_rose', text: 'My lips are sealed.' }],
  },
  {
    by: 'yousef_q',
    ago: 58,
    text: 'أغنية الطريق الرسمية',
    details: song('laylamoon03'),
    reactions: { heart: ['noura_k', 'hind_s'] },
  },
  { by: 'clara_mint', ago: 61, kind: 'tester_joined' },
  {
    by: 'omar_dunes',
    ago: 64,
    kind: 'photo',
    text: 'City lights from the thirtieth floor',
    details: photo('city'),
    reactions: { shock: ['hind_s'], heart: ['sami_waves'] },
  },
  {
    by: 'maya_rose',
    ago: 68,
    kind: 'photo',
    text: '#beach weather. I am not sorry.',
    details: photo('beach'),
    tagged: ['layla_n', 'sami_waves'],
    reactions: { heart: ['layla_n', 'sami_waves', 'clara_mint'], sad: ['jonas_reed'] },
    comments: [{ by: 'jonas_reed', text: 'It is four degrees here.' }],
  },
  {
    by: 'noura_k',
    ago: 72,
    kind: 'avatar_changed',
    details: { imageUrl: '/uploads/demo/people/noura_k.webp' },
    reactions: { heart: ['hind_s', 'layla_n'] },
  },
  {
    by: 'tariq_b',
    ago: 76,
    text: 'بدأت المسلسل بسبب هند. ما راح أسامحها.',
    details: { ...titled('show', '203'), seasonNumber: 1 },
    comments: [{ by: 'hind_s', text: 'تشكرني بعدين' }],
    reactions: { laugh: ['hind_s', 'noura_k'] },
  },
  joined('layla_n', 80),
  {
    by: 'zemb_house',
    ago: 90,
    text: 'Welcome to Zemb! Search for your friends by name, and tap their picture to add them.',
    audience: 'everyone',
    broadcast: true,
  },
  {
    by: 'maya_rose',
    ago: 5.5,
    text: 'Only for the Primes: the rooftop table is ours on Thursday.',
    audience: 'primes',
    reactions: { heart: ['layla_n'] },
    comments: [{ by: 'layla_n', text: 'I bring the telescope.' }],
  },
  { by: 'layla_n', ago: 27, text: 'Which of you hid a rubber duck in my coat?', audience: 'primes' },
  // By these a newcomer finds them.
  ...'maya_rose sami_waves noura_k tariq_b omar_dunes hind_s yousef_q clara_mint jonas_reed reem_sings faisal_m lina_park'
    .split(' ')
    .map((by, index) => joined(by, 100 + index * 30)),
];

/** Somebody else's post that a friend passed on. */
export const DEMO_REZEMB = { by: 'sami_waves', ago: 2 };

/** Clara's choir, whom nobody else knows. It takes more than thirteen sheep for a flock to come alive. */
export const DEMO_CHOIR = 'Anke Britta Carla Defne Edda Frida Greta Hanna Ilse Jule Karin Lotte Mila Nele Oda'
  .split(' ')
  .map((displayName) => ({ displayName, username: `${displayName.toLowerCase()}_sings` }));

/**
 * Fifteen singers and six friends make 21 sheep, well over the thirteen that a flock has to
 * exceed. The singers' ids exist only once `seedTimeline` has created them, so this post must be
 * seeded after that. Its author is also the person whom every singer befriends: a change of `by`
 * moves the whole choir to somebody else.
 */
export const DEMO_FLOCK: DemoPost = {
  by: 'clara_mint',
  ago: 0.9,
  kind: 'sleep_start',
  details: { location: 'Berlin' },
  reactions: {
    sheep: [
      ...DEMO_CHOIR.map(({ username }) => username),
      ...['sami_waves', 'noura_k', 'tariq_b', 'maya_rose', 'omar_dunes', 'hind_s'],
    ],
  },
};
