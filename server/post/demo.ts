/*
 * Fills the database with ready-made conversations: posts with votes, poll answers and nested
 * comments. The talks are plain data in which people go by username; seedConversations looks the
 * names up in the ids it is given and walks the talks in order. A post or comment has to be stored
 * before its votes, likes and answers, because those need its id. One running time per talk is
 * shared by the post and its comments.
 */
import { clock, HOUR, MINUTE } from '../base/clock';
import type { DemoIds, House } from '../base/house';
import { sql } from '../base/sql';
import { stickerPath } from '../stickers/packs';
import { addPost, type NewPost } from '../timeline/posts';
import { addComment, type NewComment } from './comments';

interface Said extends Pick<NewComment, 'sticker' | 'photo'> {
  by: string;
  text?: string;
  likes?: string[];
  /** Who voted it up. */
  ups?: string[];
  answers?: Said[];
}

interface Talk extends Partial<Pick<NewPost, 'kind' | 'audience' | 'details'>> {
  by: string;
  /** Hours before the first start. */
  ago: number;
  text: string;
  ups?: string[];
  /** For each answer of its poll, who chose it. */
  voters?: string[][];
  comments?: Said[];
}

const picture = (name: string) => `/uploads/demo/posts/${name}.webp`;
/**
 * Two talks use this name without coordinates, and isSamePlace on the place page then takes them
 * for one place.
 */
const corniche = { location: 'كورنيش الدمام', locationIsCheckin: true };

const TALKS: Talk[] = [
  {
    by: 'omar_dunes',
    ago: 3.6,
    text: 'Long weekend ahead. Where are we going?',
    audience: 'everyone',
    details: { pollOptions: ['The dunes', 'The coast', 'The mountains'] },
    ups: ['maya_rose', 'sami_waves', 'hind_s', 'yousef_q'],
    voters: [['omar_dunes', 'yousef_q'], ['sami_waves', 'maya_rose', 'clara_mint', 'jonas_reed'], ['hind_s']],
    comments: [
      {
        by: 'sami_waves',
        text: 'The coast. This is my whole argument:',
        photo: picture('sea'),
        likes: ['maya_rose', 'clara_mint', 'jonas_reed'],
        ups: ['maya_rose', 'clara_mint'],
        answers: [
          {
            by: 'omar_dunes',
            text: 'You said that last time and it rained for three days.',
            answers: [{ by: 'sami_waves', text: 'Two and a half.', likes: ['layla_n'], ups: ['layla_n'] }],
          },
          { by: 'maya_rose', text: '@layla_n you have the big car, you decide.' },
        ],
      },
      {
        by: 'hind_s',
        text: 'الجبل، والقهوة علي.',
        ups: ['noura_k'],
        answers: [{ by: 'noura_k', text: 'إذا القهوة عليك أنا جاية', likes: ['hind_s'] }],
      },
      { by: 'yousef_q', sticker: { stickerUrl: stickerPath('camel'), stickerPackId: 'desert' } },
    ],
  },
  {
    by: 'hind_s',
    ago: 13,
    text: 'أول مرة أسوي خبز بالبيت. الجيران سألوا إذا فيه حريق.',
    comments: [
      {
        by: 'noura_k',
        text: 'طيب انأكل؟',
        likes: ['tariq_b'],
        answers: [
          {
            by: 'hind_s',
            text: 'القطوة شمّته ومشت.',
            photo: picture('cat'),
            likes: ['noura_k', 'layla_n', 'yousef_q'],
            answers: [{ by: 'tariq_b', text: 'القطوة فاهمة' }],
          },
        ],
      },
      { by: 'layla_n', text: 'المرة الجاية تضبط!', sticker: { stickerUrl: '/gifs/hug.gif' } },
    ],
  },
  {
    by: 'tariq_b',
    ago: 96,
    text: 'نفس الكرسي، نفس الشاي.',
    kind: 'photo',
    details: { ...corniche, imageUrl: picture('sea') },
  },
  {
    by: 'sami_waves',
    ago: 130,
    text: 'Go at sunset, and walk to the very end.',
    kind: 'photo',
    details: { ...corniche, imageUrl: picture('beach') },
  },
];

/** Who chose what in the dinner poll of the timeline's own demo. */
const DINNER_VOTERS = [
  ['noura_k', 'tariq_b', 'yousef_q', 'omar_dunes'],
  ['sami_waves', 'hind_s'],
  ['maya_rose'],
];

/**
 * The SELECT yields no row when the user wrote the post, so authors are not recorded as readers of
 * their own. IGNORE lets a reader come up again, say after a poll answer and two comments.
 */
const seenBy = (postId: string, userId: string) => sql`INSERT OR IGNORE INTO seen (postId, userId, at)
  SELECT id, ${userId}, createdAt FROM post WHERE id = ${postId} AND authorId != ${userId}`;

export async function seedConversations(house: House, ids: DemoIds): Promise<void> {
  const { store } = house;

  const voteUp = (postId: string, subjectId: string, voters: string[] = []) =>
    store.batch(voters.map((by) => sql`INSERT INTO vote VALUES (${postId}, ${subjectId}, ${ids[by]}, 1)`));

  // The position in the outer list is the number of the chosen option: names in the second list
  // are stored with choice 1.
  const answerPoll = (postId: string, voters: string[][] = []) =>
    store.batch(
      voters.flatMap((names, choice) =>
        names.flatMap((by) => [
          sql`INSERT INTO pollAnswer VALUES (${postId}, ${ids[by]}, ${choice}, ${clock.date()})`,
          seenBy(postId, ids[by]),
        ]),
      ),
    );

  const dinner = await store.get<{ id: string }>(
    sql`SELECT id FROM post WHERE authorId = ${ids.tariq_b} AND json_extract(details, '$.pollOptions') IS NOT NULL`,
  );
  // The poll has to be stored already when this runs; if there is none, its answers are skipped.
  if (dinner) await answerPoll(dinner.id, DINNER_VOTERS);

  for (const { by, ago, text, ups, voters, comments = [], ...rest } of TALKS) {
    let time = clock.now() - ago * HOUR;
    const authorId = ids[by];
    // The order of the fields counts: a talk's own kind replaces 'post', while author, text and
    // time come after the spread and stay as set here.
    const postId = await addPost(store, {
      kind: 'post',
      ...rest,
      authorId,
      body: text,
      createdAt: new Date(time),
    });
    await voteUp(postId, postId, ups);
    await answerPoll(postId, voters);

    const say = async (said: Said, answers?: NewComment['answers']) => {
      // Each comment, answers included, comes six minutes after the one written before it. The
      // first talk starts 3.6 hours or 216 minutes ago and has seven comments, so the last is 174
      // minutes old. With a smaller `ago` than its comments take, a talk would run into the
      // future.
      time += 6 * MINUTE;
      const { sticker, photo, text: body = '', likes = [] } = said;
      const userId = ids[said.by];
      const id = await addComment(
        house,
        { id: postId, authorId },
        { userId, body, answers, sticker, photo, at: new Date(time) },
      );
      await store.batch(likes.map((liker) => sql`INSERT INTO commentLike VALUES (${id}, ${ids[liker]})`));
      await store.run(seenBy(postId, userId));
      await voteUp(postId, id, said.ups);
      // Keeps the top comment as the parent at any depth. A top comment hands null to its answers;
      // an answer to it then falls back to answers.id, the top comment, and hands that id on to
      // those below.
      const parentCommentId = answers ? (answers.parentCommentId ?? answers.id) : null;
      // One at a time, because all of them move the same `time` on.
      for (const answer of said.answers ?? []) await say(answer, { id, userId, parentCommentId });
    };
    for (const said of comments) await say(said);
  }
}
