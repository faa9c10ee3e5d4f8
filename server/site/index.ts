/** The few pages that the app opens in a browser. */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { signInName } from '@/core/digits';
import { startsRightToLeft } from '@/design/scripts';
import { countTry } from '../account/tries';
import { clock, DAY, HOUR } from '../base/clock';
import { networkOf, PUBLIC } from '../base/gate';
import type { Area, House } from '../base/house';
import { read } from '../base/refusal';
import { sql } from '../base/sql';
import { newId } from '../base/store';
import { signedIn } from '../base/viewer';
import { meantBy } from '../people/usernames';
import { wordsIn } from '../status/words';
import { tellSupport } from '../support';
import { pageInHtml } from './html';
import { type BothPages, expiredLink, privacy, questions, resetPassword, status, terms } from './pages';

const tables = `
  CREATE TABLE appeal (
    id TEXT PRIMARY KEY,
    username TEXT NOT NULL,
    message TEXT NOT NULL,
    createdAt TEXT NOT NULL
  );
`;

/** As long as anything that is deleted. */
const KEPT_FOR = 30 * DAY;

const appealForm = z.object({ username: z.string().min(1).max(60), message: z.string().min(1).max(2000) });

function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  /** How the server does, as the app's own status screen tells it. */
  async function headline(locale: string): Promise<string> {
    const { allWell, someTrouble } = wordsIn(locale);
    const isInTrouble = await store.get(sql`SELECT 1 FROM outage WHERE endedAt IS NULL`);
    return isInTrouble ? `<p class="bad">${someTrouble}.</p>` : `<p class="good">${allWell}.</p>`;
  }

  interface Options {
    /** Whoever has the app here means its own screen at this address. */
    isForApp?(request: FastifyRequest): Promise<boolean>;
    above?(locale: string): Promise<string>;
    withoutToken?: BothPages;
  }
  const show = (address: string, page: BothPages, { isForApp, above, withoutToken = page }: Options = {}) =>
    app.get<{ Querystring: { lang?: string; token?: string } }>(address, PUBLIC, async (request, reply) => {
      if (await isForApp?.(request)) return reply.callNotFound();
      const { lang = request.headers['accept-language'] ?? '', token } = request.query;
      const locale = lang.startsWith('ar') ? 'ar' : 'en';
      return reply
        .type('text/html')
        .header('referrer-policy', 'no-referrer')
        .send(
          pageInHtml(token ? page : withoutToken, { locale, token, above: (await above?.(locale)) ?? '' }),
        );
    });
  show('/terms', terms);
  show('/privacy', privacy);
  show('/faq', questions);
  show('/reset-password', resetPassword, { withoutToken: expiredLink });
  show('/status', status, {
    // Whose account is closed may still bear its cookies, and has only this page to write to us.
    isForApp: (request) =>
      signedIn(house, request).then(
        () => true,
        () => false,
      ),
    above: headline,
  });

  /** Whose account is open writes to the support in the app: by this form anybody could do so in their name. */
  async function passOn(username: string, message: string): Promise<void> {
    const name = signInName(username).toLowerCase();
    const closed = await store.get<{ id: string }>(sql`SELECT id FROM user
      WHERE restricted AND (id = ${meantBy(name)} OR email = ${name})`);
    const origin = startsRightToLeft(message)
      ? 'من صفحة الحالة، بلا تسجيل دخول:'
      : 'From the status page, without a sign-in:';
    if (closed) await tellSupport(house, closed.id, `${origin}\n${message}`);
  }

  app.post('/api/appeals', { ...PUBLIC, bodyLimit: 10_000 }, async (request) => {
    const { username, message } = read(appealForm, request.body);
    await store.transaction(async () => {
      // Sent again after a lost answer it is the same appeal.
      const isNew = await store.run(sql`INSERT INTO appeal (id, username, message, createdAt)
        SELECT ${newId()}, ${username}, ${message}, ${clock.date()}
        WHERE NOT EXISTS (SELECT 1 FROM appeal WHERE username = ${username} AND message = ${message}
          AND createdAt > ${new Date(clock.now() - HOUR)})`);
      if (!isNew) return;
      countTry(house, networkOf(request.ip), 'appeal');
      await passOn(username, message);
    });
    return { ok: true };
  });
}

export const site: Area = {
  tables,
  routes,
  // No account takes them along when it is deleted.
  start: ({ store }) =>
    clock.every(HOUR, () =>
      store.run(sql`DELETE FROM appeal WHERE createdAt < ${new Date(clock.now() - KEPT_FOR)}`),
    ),
};
