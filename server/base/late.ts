import type { FastifyInstance } from 'fastify';
import { isRecord } from '@/core/isRecord';
import { CHOSEN_HEADER, TOO_LATE } from '@/core/outgoing/key';
import { createRecent } from '@/core/recent';
import { clock, MINUTE, SECOND } from './clock';
import { type House, perHouse } from './house';
import { Refusal } from './refusal';

/** By so much two devices may differ, or two calls overtake each other on a sound line. */
const SLIGHT = SECOND / 2;
const MOST_HELD = 50_000;

/** When the newest choice was made, by who made it, at which address and about what. */
const newestOf = perHouse(() => createRecent<number>(MOST_HELD));

/** What happened takes nobody's place, and nothing takes its own: a profile that is opened undoes no block. */
const HAPPENED = /^(report|visit|pray|screenshot|recording)/;

/** Fields that name a thing rather than tell what is to hold of it. */
const NAMING = /Id$|^(kind|token|installation)$/;

/** Far above what the app sends: whoever writes a request by hand shall not fill the memory. */
const [MOST_FIELDS, DEEPEST, LONGEST] = [100, 4, 200];

const fieldsOf = (body: unknown, depth = 0): [name: string, value: unknown][] =>
  isRecord(body) && depth < DEEPEST
    ? Object.entries(body).flatMap(([name, value]) =>
        isRecord(value) ? fieldsOf(value, depth + 1) : [[name, value]],
      )
    : [];

/**
 * What a body is about: its fields, by its action and what it names. To take back one message is not to take back another.
 * Beside a name alone, "action" tells only how it is meant: a star is given, or taken away.
 */
function subjectsOf(body: unknown, action: string): string[] {
  const fields = fieldsOf(body).slice(0, MOST_FIELDS);
  const named = fields.filter(([name, value]) => NAMING.test(name) && typeof value !== 'object');
  const things = String(named.map(([, value]) => value)).slice(0, LONGEST);
  const chosen = fields.filter(([name]) => !NAMING.test(name) && name !== 'action');
  if (chosen.length === 0) return things ? [things] : [];
  return chosen.map(([name]) => `${action} ${name} ${things}`.slice(0, 2 * LONGEST));
}

/** What has no fields, such as a block, is about all there is at its address. */
const [ALL, ANY] = ['', '*'];

/**
 * A phone that changes its network, or a gateway that holds a request, can deliver it after the next one. If that was
 * about the same, the late one changes nothing, whatever its route. Mostly nobody waits for it any more, and whoever does
 * can choose again. Older apps do not tell the moment, and are taken as they come.
 */
export function refuseLate(app: FastifyInstance, house: House) {
  app.addHook('preHandler', async ({ viewer, headers, url, body }) => {
    const chosen = Number(headers[CHOSEN_HEADER.toLowerCase()]);
    const action = isRecord(body) && typeof body.action === 'string' ? body.action : '';
    if (!viewer || !chosen || HAPPENED.test(action)) return;
    const newest = newestOf(house);
    const place = `${viewer.id} ${url.split('?', 1)} `.slice(0, LONGEST);
    const subjects = subjectsOf(body, action);
    const isAboutAll = subjects.length === 0;
    const rivals = isAboutAll ? [ANY] : [ALL, ...subjects];
    const own = isAboutAll ? [ALL, ANY] : [ANY, ...subjects];
    // A moment that lies ahead comes from a clock that was wrong, here or there.
    const isLater = (moment = 0) => moment > chosen + SLIGHT && moment < clock.now() + MINUTE;
    if (rivals.some((name) => isLater(newest.get(place + name)))) {
      const words = 'Zemb is taking too long to answer. Check your connection and try again.';
      throw new Refusal(409, words, TOO_LATE);
    }
    for (const name of own) if (!isLater(newest.get(place + name))) newest.set(place + name, chosen);
  });
}
