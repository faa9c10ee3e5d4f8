/*
 * Bundles the tables, the start-up work and the test routes about people into one Area. The test
 * routes create people and tie or part them directly through the functions on the store.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { Area, House } from '../base/house';
import { read } from '../base/refusal';
import { createPerson, type NewPerson } from '../demo/people';
import { befriend, part, tables } from './friends';
import { readyNames } from './names';
import * as usernames from './usernames';

/**
 * Only the username is checked here; looseObject lets the other fields through as they came, and
 * the cast merely tells the compiler that they make a NewPerson.
 */
const newPeople = z.object({
  people: z.array(z.looseObject({ username: z.string() }) as unknown as z.ZodType<NewPerson>),
  strangers: z.boolean().optional(),
});
const parting = z.object({ one: z.string(), other: z.string(), block: z.boolean().optional() });

function testRoutes(door: FastifyInstance, house: House) {
  const { store } = house;

  // All are friends of each other unless they are `strangers`, and have the demo's password.
  door.post('/people', async (request) => {
    const { people, strangers } = read(newPeople, request.body);
    const ids: Record<string, string> = {};
    for (const person of people) ids[person.username] = await createPerson(house, person);
    const all = strangers ? [] : Object.values(ids);
    // Each pair comes up once, as befriend writes both sides itself: three people make three calls
    // and six rows.
    for (const [index, one] of all.entries()) {
      for (const other of all.slice(index + 1)) await befriend(store, one, other);
    }
    return { ids };
  });

  door.post('/part', async (request) => {
    const { one, other, block } = read(parting, request.body);
    // This ends the ties in the store without signalling news to either person. A missing block
    // counts as false.
    await part(store, one, other, { block });
    return { ok: true };
  });
}

export const people: Area = {
  tables: tables + usernames.tables,
  testRoutes,
  // Stored names are brought into shape before start resolves. Nothing goes on running afterwards,
  // so the returned function has nothing to do.
  async start({ store }) {
    await readyNames(store);
    return () => {};
  },
};
