/*
 * Serves profiles over HTTP: reading them, acting on them and setting one's own status. Paths with
 * a handle first turn it into a Person as this viewer stands to them, and the views, sections and
 * deeds work from that. A posted body is checked against its schema before the database is
 * touched. act then settles reports, prayers, alerts and visits itself, and leaves the other
 * actions to changeRelationship.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { english } from '@/design/sentence';
import {
  type ProfileAction,
  type ProfileAnswer,
  RELATIONSHIP_ACTIONS,
  REPORT_REASONS,
  type SentStatus,
  STATUS_LENGTH,
} from '@/profile/profile';
import { REACTION_FACES } from '@/timeline/post';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { once } from '../base/once';
import { notFound, Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Viewer } from '../base/viewer';
import { notify } from '../notifications/notify';
import { tellFor } from '../support';
import { tellOfReport } from '../support/reports';
import { passingNote, pray } from './memorial';
import { type Person, personCalled } from './person';
import { changeRelationship } from './relationships';
import { sectionOf } from './sections';
import { writeProfile } from './settings';
import { looksUnseen } from './unseen';
import { accountInfoOf, postsOf, previewOf, profileOf } from './views';

const word = z.string().max(160);

/**
 * The action picks the shape. The relationship actions share one member with optional fields, and
 * each step reads only those it needs.
 */
const profileAction = schemaOf<ProfileAction>()(
  z.discriminatedUnion('action', [
    z.object({
      action: z.enum(RELATIONSHIP_ACTIONS),
      requestId: word.nullish(),
      friendCode: word.optional(),
      value: z.boolean().optional(),
    }),
    z.object({ action: z.literal('postAlert'), on: z.boolean() }),
    z.object({ action: z.literal('report'), reason: z.enum(REPORT_REASONS) }),
    z.object({ action: z.literal('reportPassing') }),
    z.object({ action: z.literal('pray'), card: word }),
    z.object({ action: z.literal('visit'), openingId: word }),
  ]),
);

/**
 * Blanks are trimmed before the length is measured, so they do not count towards it. Null for mood
 * or until clears the column. The time has to be in UTC with a closing Z; an offset such as +03:00
 * is refused.
 */
const status = schemaOf<SentStatus>()(
  z.object({
    mood: z.enum(REACTION_FACES).nullable(),
    text: z
      .string()
      .trim()
      .max(STATUS_LENGTH, english('A status holds up to {count} characters.', { count: STATUS_LENGTH })),
    until: z.iso.datetime().nullable(),
  }),
);

/**
 * Shared by the paths under a handle, though only the sections path fills section and only the
 * posts path reads cursor.
 */
interface ProfilePath {
  Params: { handle: string; section: string };
  Querystring: { cursor?: string };
}

async function act(house: House, viewer: Viewer, person: Person, asked: ProfileAction): Promise<unknown> {
  const { store } = house;
  // The table's key is person, reporter and reason: the same reason sent twice keeps the first
  // row, while another reason adds one.
  const report = async (reason: string) => {
    if (person.isOwn) throw new Refusal(422, 'This is your own profile.');
    await store.run(sql`INSERT OR IGNORE INTO profileReport (reportedId, userId, reason, createdAt)
      VALUES (${person.id}, ${viewer.id}, ${reason}, ${clock.date()})`);
  };
  switch (asked.action) {
    case 'report':
      await report(asked.reason);
      return tellOfReport(house, viewer.id, { reason: asked.reason, userId: person.id });
    case 'reportPassing':
      // Stricter than an ordinary report, which needs no friendship.
      if (person.friendStatus !== 'friends') throw new Refusal(422, 'Only friends can report a passing.');
      await report('passing');
      return tellFor(house, viewer, passingNote(person));
    case 'pray':
      if (person.isWithheld) throw notFound('This profile is not available.');
      return pray(store, viewer, person, asked.card);
    case 'postAlert':
      // Only switching on needs sight of the profile. Switching off stays possible after it has
      // become private.
      if (asked.on && !person.canSee) throw new Refusal(422, 'This profile is private.');
      return store.run(
        asked.on
          ? sql`INSERT OR IGNORE INTO postAlert (authorId, userId) VALUES (${person.id}, ${viewer.id})`
          : sql`DELETE FROM postAlert WHERE authorId = ${person.id} AND userId = ${viewer.id}`,
      );
    case 'visit':
      // Leaves without an error, and the route still answers ok, so the app is not told that no
      // notice went out.
      if (person.memorial || (await looksUnseen(store, viewer.id, person.id))) return;
      // The key joins person and opening: a resend with the same openingId counts as the same
      // visit, while the next opening has a key of its own.
      return once(store, { userId: viewer.id, action: 'visit', key: `${person.id} ${asked.openingId}` }, () =>
        notify(house, { type: 'profile_visit', actorId: viewer.id, to: person.id }),
      );
    // The cases above leave only the relationship member of the union, so its requestId,
    // friendCode and value fit a Step.
    default:
      return changeRelationship(asked.action, { ...asked, house, viewer, person });
  }
}

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;
  const personOf = ({ viewer, params }: FastifyRequest<ProfilePath>) =>
    personCalled(store, viewer, params.handle);
  // Registers a GET path and looks the person up before give runs, so a new page cannot skip that
  // lookup.
  const answer = (path: string, give: (person: Person, request: FastifyRequest<ProfilePath>) => unknown) =>
    app.get<ProfilePath>(`/api/mobile/profiles/:handle${path}`, async (request) =>
      give(await personOf(request), request),
    );

  // Gives the first page of posts along with the profile; the posts path below continues from its
  // nextCursor.
  answer(
    '',
    async (person, { viewer }): Promise<ProfileAnswer> => ({
      profile: await profileOf(store, viewer, person),
      ...(await postsOf(house, viewer, person)),
    }),
  );
  answer('/posts', (person, { viewer, query }) => postsOf(house, viewer, person, query.cursor));
  answer('/preview', (person, { viewer }) => previewOf(store, viewer, person));
  answer('/account-info', accountInfoOf);
  answer('/sections/:section', (person, { viewer, params }) =>
    sectionOf(house, viewer, person, params.section),
  );

  app.post<ProfilePath>('/api/mobile/profiles/:handle', async (request) => {
    const asked = read(profileAction, request.body);
    // The person is looked up inside the transaction, before act is called, so the deed is decided
    // on the same state that it changes. What act returns is dropped.
    await store.transaction(async () => act(house, request.viewer, await personOf(request), asked));
    return { ok: true };
  });

  app.post('/api/mobile/profile/status', async (request) => {
    const { mood, text, until } = read(status, request.body);
    // The three columns are written together, so an earlier mood or end time cannot cling to a new
    // text.
    await writeProfile(
      store,
      request.viewer.id,
      sql`statusMood = ${mood}, statusText = ${text}, statusUntil = ${until}`,
    );
    return { ok: true };
  });
}
