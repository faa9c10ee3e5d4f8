/** Applications to the volunteer team. Whoever reviews them sets their status to "accepted" or "declined". */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import {
  closedText,
  formProblem,
  formToSend,
  idsOf,
  LONGEST_LINK,
  LONGEST_REASON,
  type SentOath,
  TEAM_APPLICATIONS,
  TEAM_HOURS,
  TEAM_LANGUAGES,
  TEAM_ROLES,
  TEAM_SKILLS,
  TEAM_TRACKS,
  TEAM_YEARS,
  type TeamApplication,
  type TeamApplicationForm,
  type TeamApplicationState,
} from '@/support/team/application';
import { clock } from '../base/clock';
import type { Area, DemoIds, House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { notFound, Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { newId, type Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { tellFor } from '../support';
import { OATH } from './oath';

/**
 * `status` is pending, accepted, declined or withdrawn, and an empty `oathAcceptedAt` means not
 * sworn yet. The index serves `stateOf`, which takes the highest id of a user as the latest
 * application, so ids have to grow with time.
 */
const tables = `
  CREATE TABLE teamApplication (
    id TEXT PRIMARY KEY,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    role TEXT NOT NULL,
    answers TEXT NOT NULL,
    status TEXT NOT NULL,
    oathAcceptedAt TEXT NOT NULL DEFAULT '',
    createdAt TEXT NOT NULL
  );
  CREATE INDEX teamApplicationsOf ON teamApplication (userId, id);
`;

const oneOf = <Id extends string>(table: Record<Id, unknown>) => z.enum(idsOf(table));
/**
 * The limit is on the length: with three ids in the table, a list of four is refused whatever it
 * holds.
 */
const someOf = <Id extends string>(table: Record<Id, unknown>) =>
  z.array(oneOf(table)).max(idsOf(table).length);

/**
 * Checks the shape only. Questions left open arrive as null and pass here, so that `apply` can
 * refuse them with a text that says what is wanted.
 */
const application = schemaOf<TeamApplicationForm>()(
  z.object({
    role: oneOf(TEAM_ROLES),
    track: oneOf(TEAM_TRACKS).nullable(),
    experience: someOf(TEAM_SKILLS),
    experienceYears: oneOf(TEAM_YEARS).nullable(),
    hours: oneOf(TEAM_HOURS).nullable(),
    languages: someOf(TEAM_LANGUAGES),
    reason: z.string().max(LONGEST_REASON),
    link: z.string().max(LONGEST_LINK),
  }),
);
const swearing = schemaOf<SentOath>()(
  z.object({ action: z.literal('acceptOath'), applicationId: z.string() }),
);

/**
 * Gives the reason why somebody cannot apply, or undefined if they can. The order matters: an
 * admin without a birth date hears "already_team", not "under_age". Declined and withdrawn
 * applications match neither of the first two lines, so their owners may apply again.
 */
function closedFor(viewer: Viewer, latest?: TeamApplication): string | undefined {
  if (viewer.isAdmin || latest?.status === 'accepted') return 'already_team';
  if (latest?.status === 'pending') return 'pending';
  // Nobody too young has an account, so only an unknown age stands in the way.
  return viewer.birthDate ? undefined : 'under_age';
}

/**
 * Judges by the latest application alone. The text of the oath is handed out only once that one is
 * accepted.
 */
async function stateOf(store: Store, viewer: Viewer): Promise<TeamApplicationState> {
  const latest = await store.get<TeamApplication>(sql`SELECT id, status, role, oathAcceptedAt
    FROM teamApplication WHERE userId = ${viewer.id} ORDER BY id DESC LIMIT 1`);
  const reason = closedFor(viewer, latest);
  return {
    application: latest ?? null,
    oath: latest?.status === 'accepted' ? OATH : null,
    canApply: !reason,
    reason,
  };
}

/**
 * The role has a column of its own and all other answers go into one JSON text. A caller that
 * needs the id afterwards passes it in, as `apply` does.
 */
const insertion = (userId: string, { role, ...answers }: TeamApplicationForm, status: string, id = newId()) =>
  sql`INSERT INTO teamApplication (id, userId, role, answers, status, createdAt)
    VALUES (${id}, ${userId}, ${role}, ${JSON.stringify(answers)}, ${status}, ${clock.date()})`;

/** `earlier` is the application that this one corrects. Answers its id. */
async function apply(house: House, viewer: Viewer, form: TeamApplicationForm, earlier?: string) {
  const { store } = house;
  // Checked before the transaction begins, so a faulty correction leaves the earlier application
  // untouched.
  const problem = form.role === 'staff' && !form.track ? 'Choose a track.' : formProblem(form)?.[0];
  if (problem) throw new Refusal(400, problem);
  // Removing the old application, checking and inserting belong together: a refusal halfway must
  // not cost the member the application that was already in.
  return store.transaction(async () => {
    // Has to run before `stateOf`, which would otherwise find the application being corrected and
    // answer "pending". The status condition spares one that has been decided in the meantime.
    await store.run(
      sql`DELETE FROM teamApplication WHERE id = ${earlier} AND userId = ${viewer.id} AND status = 'pending'`,
    );
    const { reason } = await stateOf(store, viewer);
    if (reason === 'pending') throw new Refusal(409, 'Your application is already with us.');
    if (reason) throw new Refusal(403, closedText(reason)[0]);
    const id = newId();
    // A withdrawn application is kept only until the next one replaces it; declined ones stay.
    await store.batch([
      sql`DELETE FROM teamApplication WHERE userId = ${viewer.id} AND status = 'withdrawn'`,
      insertion(viewer.id, formToSend(form), 'pending', id),
    ]);
    // Two wordings of one sentence, English and Arabic. It is awaited inside the transaction, so
    // an error here fails the application too.
    await tellFor(house, viewer, ['I would like to join the Zemb team.', 'أبي أنضم لفريق زمب.']);
    return id;
  });
}

async function acceptOath(store: Store, viewer: Viewer, id: string) {
  // `nullif` turns the empty default into NULL and `coalesce` then takes the present date. On a
  // second call the stored date is not empty and wins, so repeating succeeds without moving it.
  const found = await store.run(sql`UPDATE teamApplication
    SET oathAcceptedAt = coalesce(nullif(oathAcceptedAt, ''), ${clock.date()})
    WHERE id = ${id} AND userId = ${viewer.id} AND status = 'accepted'`);
  // An unknown id, somebody else's application and one that is not accepted all get this same
  // answer.
  if (!found) throw notFound('There is no oath waiting for you.');
}

function routes(app: FastifyInstance, house: House) {
  const { store } = house;
  app.get(TEAM_APPLICATIONS, ({ viewer }) => stateOf(store, viewer));

  app.post(TEAM_APPLICATIONS, async (request) => {
    const { viewer, body } = request;
    const sent = read(z.union([swearing, application]), body);
    // zod drops keys that a schema does not name, so a parsed application has no `action` and its
    // presence tells the two kinds of body apart.
    if ('action' in sent) await acceptOath(store, viewer, sent.applicationId);
    else
      await once<string>(store, attemptOf(request, 'teamApplication', sent), (earlier) =>
        apply(house, viewer, sent, earlier),
      );
    return { ok: true };
  });

  // Withdrawing marks the row instead of deleting it, so a GET afterwards still shows the
  // application, with `canApply` true if nothing else stands in the way.
  app.delete(TEAM_APPLICATIONS, async ({ viewer }) => {
    // One that is withdrawn already was sent again after a lost answer.
    const withdrawn = await store.run(sql`UPDATE teamApplication SET status = 'withdrawn'
      WHERE userId = ${viewer.id} AND status IN ('pending', 'withdrawn')`);
    if (!withdrawn) throw notFound('You have no application waiting.');
    return { ok: true };
  });
}

/**
 * Gives three demo people an application each, one accepted, one pending, one declined. It
 * bypasses `apply`, so no rule is checked and the support hears nothing.
 */
function demo({ store }: House, ids: DemoIds) {
  const form: TeamApplicationForm = {
    role: 'cs',
    track: null,
    experience: ['it'],
    experienceYears: '1_3',
    hours: '4_7',
    languages: ['ar', 'en'],
    reason: 'My friends are here, and I like helping.',
    link: '',
  };
  return store.batch([
    insertion(ids.omar_dunes, form, 'accepted'),
    insertion(ids.sami_waves, { ...form, role: 'dev' }, 'pending'),
    insertion(ids.yousef_q, form, 'declined'),
  ]);
}

export const team: Area = { tables, routes, demo };
