import type { FastifyInstance } from 'fastify';
import { CHOICE_HEADER } from '@/core/outgoing/key';
import { createRecent } from '@/core/recent';
import { type House, perHouse } from './house';

const MOST_HELD = 50_000;
/** Far above what the app sends: whoever writes a request by hand shall not fill the memory. */
const LONGEST = 400;

/** The number of the newest choice, by who made it, at which address, in which running app and about what. */
const newestOf = perHouse(() => createRecent<number>(MOST_HELD));

/**
 * A phone that changes its network, or a gateway that holds a request, can deliver it after the next one. If that was
 * about the same, the late one changes nothing and answers null. Only an app's own choices are put in order, and only those
 * that it names: devices have different clocks, and what merely looks alike may be two things.
 */
export function skipOvertaken(app: FastifyInstance, house: House) {
  app.addHook('preHandler', async ({ viewer, headers, url }, reply) => {
    const [, number, choice] = /^(\d+) (.+)$/.exec(String(headers[CHOICE_HEADER.toLowerCase()])) ?? [];
    const subject = viewer && choice && `${viewer.id} ${url} ${choice}`;
    if (!subject || subject.length > LONGEST) return;
    const newest = newestOf(house);
    const before = newest.get(subject) ?? 0;
    // A try of the same choice has the same number.
    if (Number(number) < before) return reply.type('application/json').send('null');
    newest.set(subject, Number(number));
    reply.raw.once('finish', () => {
      // Then the one before still holds, though it may only come now.
      const isRefused = reply.statusCode >= 400;
      if (isRefused && newest.get(subject) === Number(number)) newest.set(subject, before);
    });
  });
}
