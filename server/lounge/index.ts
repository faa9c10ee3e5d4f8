/** The hidden terminal's one endpoint. `points.ts` tells its game. */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { LOUNGE, type LoungeAction, type LoungeViews } from '@/lounge/loungeTypes';
import { clock, HOUR } from '../base/clock';
import type { Area, House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { demo } from './demo';
import { leadersFor, logIn, logOut, type Member, memberOf, memberTables, visit } from './members';
import { nextRank } from './points';
import { mainFeed, pin, postCount, postTables, publish, remove, thread, vanished, vote } from './posts';
import { armDrop, dropClue, findsOf, keyClue, runHidden, secretTables, setKey } from './secrets';

const id = z.string().max(60);
/**
 * Trimming comes first, so a text of spaces alone counts as empty and is refused, and the limit
 * applies to what is left.
 */
const text = (most: number) => z.string().trim().min(1).max(most, `That is longer than ${most} characters.`);
/**
 * A stake below zero would add points, since publishing subtracts it. The upper bound depends on
 * the member's points and is checked in publish.
 */
const stake = z.int('That stake is too high.').min(0);

const question = z.object({
  id: id.optional(),
  before: id.optional(),
  view: z.enum(['me', 'top', 'key', 'drop']).optional(),
});

const deed = schemaOf<LoungeAction>()(
  z.discriminatedUnion('action', [
    z.object({ action: z.literal('login'), username: text(200), password: z.string().max(200) }),
    z.object({
      action: z.literal('publish'),
      body: text(4000),
      parentId: id.optional(),
      stake: stake.optional(),
    }),
    z.object({ action: z.literal('vote'), id, value: z.literal([-1, 0, 1]) }),
    z.object({ action: z.literal('pin'), id, pinned: z.boolean() }),
    z.object({ action: z.literal('delete'), id }),
    z.object({ action: z.literal('run'), command: text(200) }),
    z.object({ action: z.literal('key'), clue: text(500), answer: text(60) }),
    z.object({ action: z.literal('drop'), command: text(60), clue: text(500), response: text(2000) }),
  ]),
);

/**
 * The mapped type ties each view to its own answer, so a view added to LoungeViews without a
 * function here does not compile.
 */
const VIEWS: { [View in keyof LoungeViews]: (store: Store, member: Member) => Promise<LoungeViews[View]> } = {
  async me(store, member) {
    const { username, rank, points, keys, streak } = member;
    const posts = await postCount(store, member);
    return {
      username,
      rank,
      points,
      keys,
      streak,
      posts,
      next: nextRank(member),
      ...(await findsOf(store, member)),
    };
  },
  top: async (store, member) => ({ leaders: await leadersFor(store, member) }),
  key: keyClue,
  drop: dropClue,
};

/**
 * Runs inside the transaction of the POST route, with the member as read at its start. Cases that
 * return nothing are answered there with ok.
 */
async function act(
  house: House,
  member: Member,
  request: FastifyRequest,
  sent: Exclude<LoungeAction, { action: 'login' }>,
) {
  const { store } = house;
  switch (sent.action) {
    case 'publish':
      // The new id is not sent to the client. A given earlier goes on to publish as the post to
      // correct, in place of a second one.
      await once<string>(store, attemptOf(request, 'lounge', sent), (earlier) =>
        publish(store, member, sent, earlier),
      );
      return;
    case 'vote':
      return { vote: await vote(store, member, sent.id, sent.value) };
    case 'pin':
      return pin(store, member, sent.id, sent.pinned);
    case 'delete':
      return remove(store, member, sent.id);
    case 'run':
      return runHidden(house, member, sent.command);
    case 'key':
      return setKey(house, member, sent);
    case 'drop':
      return armDrop(house, member, sent);
  }
}

function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get(LOUNGE, async (request) => {
    // Membership is checked before the query is read, so someone not logged in gets the 403 even
    // for a malformed query.
    const member = await memberOf(house, request);
    const asked = read(question, request.query);
    // A view wins over an id, and an id over a cursor.
    if (asked.view) return VIEWS[asked.view](store, member);
    return asked.id ? thread(house, member, asked.id) : mainFeed(house, member, asked.before);
  });

  app.post(LOUNGE, async (request) => {
    const sent = read(deed, request.body);
    // Login writes the rows that memberOf looks for, so it cannot pass through memberOf itself.
    // The other actions read the member, note the visit and act in one transaction, so the points
    // an action checks and those it changes belong together.
    const answer =
      sent.action === 'login'
        ? await logIn(house, request, sent.username, sent.password)
        : await store.transaction(async () => {
            const member = await memberOf(house, request);
            await store.run(visit(member.id));
            return act(house, member, request, sent);
          });
    return answer ?? { ok: true };
  });

  // Works without a lounge login too: the delete then finds no row, and the answer is still ok.
  app.delete(LOUNGE, async (request) => {
    await logOut(house, request);
    return { ok: true };
  });
}

export const lounge: Area = {
  tables: memberTables + postTables + secretTables,
  routes,
  demo,
  // Readers filter by vanished as well, so a post is out of sight on time and the hourly delete
  // only clears its row.
  start: ({ store }) =>
    clock.every(HOUR, () => store.run(sql`DELETE FROM loungePost WHERE ${vanished(clock.now())}`)),
};
