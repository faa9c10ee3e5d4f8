import type { FastifyInstance } from 'fastify';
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

/**
 * The fields of a body, however deep they lie, by the ids beside them: to take back one message is not to take back another.
 * "Action" tells only how they are meant.
 */
function fieldsIn(body: unknown): string[] {
  const fields = new Set<string>();
  let subject = '';
  JSON.stringify(body, (name, value) => {
    if (!name || name === 'action' || value instanceof Object) return value;
    if (name.endsWith('Id')) subject += `${value} `.slice(0, 80);
    fields.add(name.slice(0, 40));
    return value;
  });
  return [...fields].map((name) => subject + name);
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
    if (!viewer || !chosen) return;
    const newest = newestOf(house);
    const place = `${viewer.id} ${url.split('?', 1)} `;
    const fields = fieldsIn(body);
    const [rivals, own] =
      fields.length > 0
        ? [
            [ALL, ...fields],
            [ANY, ...fields],
          ]
        : [[ANY], [ALL, ANY]];
    // A moment that lies ahead comes from a clock that was wrong, here or there.
    const isLater = (moment = 0) => moment > chosen + SLIGHT && moment < clock.now() + MINUTE;
    if (rivals.some((name) => isLater(newest.get(place + name)))) {
      const words = 'Zemb is taking too long to answer. Check your connection and try again.';
      throw new Refusal(409, words, TOO_LATE);
    }
    for (const name of own) if (!isLater(newest.get(place + name))) newest.set(place + name, chosen);
  });
}
