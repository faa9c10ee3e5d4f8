/*
 * Serves what a client asks and answers about its own account: the sign-up policy, the profile,
 * the age and the home city. Bodies pass a schema before anything is stored, and each write goes
 * to the row of the request's viewer. The two routes that take a birthday share `acceptAge`, so
 * neither lets in somebody whom the other would refuse. `bootstrap` reports which questions are
 * still open, and the other routes close them.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { SentCity } from '@/core/bootstrap/sessionCity';
import { type BirthDate, MIN_AGE } from '@/core/signUp/birthday';
import type { SentAge, SentProfile } from '@/core/signUp/signUp';
import { english } from '@/design/sentence';
import { PUBLIC } from '../base/gate';
import type { House } from '../base/house';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Viewer } from '../base/viewer';
import { restrict } from '../people/friends';
import { coordinates, nearestCity } from '../places/cities';
import { memorialAvatars } from '../profiles/memorial';
import { tellOfJoining } from '../timeline/joining';
import { birthDate, signupPolicy } from './signup';

const profile = schemaOf<SentProfile>()(
  z.object({
    locale: z.string().max(20).optional(),
    gender: z.enum(['male', 'female']),
    birthDate: birthDate.optional(),
  }),
);

const age = schemaOf<SentAge>()(z.object({ birthDate }));

const city = schemaOf<SentCity>()(z.union([z.object({ confirm: z.literal(true) }), coordinates]));

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  /**
   * Keeps a birthday, or closes the door to whoever is too young for it. Should that one be a slip, they are asked anew once
   * they are let in again. With their first one people have joined.
   */
  const acceptAge = (viewer: Viewer, { value, age }: BirthDate) =>
    store.transaction(async () => {
      const allowed = age >= MIN_AGE;
      // The outcome is returned and not thrown, so the transaction ends normally and the
      // restriction stays written.
      if (allowed) {
        await store.run(sql`UPDATE user SET birthDate = ${value} WHERE id = ${viewer.id}`);
        // `viewer` was read before the update, so it still shows whether there was a birthday
        // earlier.
        if (!viewer.birthDate) await tellOfJoining(store, viewer.id);
      } else await restrict(store, viewer.id);
      return allowed;
    });

  app.get('/api/mobile/auth-policy', PUBLIC, () => signupPolicy(store));

  app.post('/api/mobile/signup-profile', async (request) => {
    const { viewer } = request;
    const answers = read(profile, request.body);
    // A locale that was not sent leaves the stored one, or 'en'. This is written even if the
    // birthday is then refused.
    await store.run(sql`UPDATE user SET gender = ${answers.gender}, locale = ${answers.locale ?? viewer.locale ?? 'en'}
      WHERE id = ${viewer.id}`);
    if (answers.birthDate && !(await acceptAge(viewer, answers.birthDate))) {
      throw new Refusal(422, english('Zemb is for people aged {age} and over.', { age: MIN_AGE }));
    }
    return { ok: true };
  });

  app.get('/api/mobile/bootstrap', async (request) => {
    const { viewer } = request;
    // Without a home city, or once it is confirmed, this is falsy and the spread below adds no
    // `confirmCity`.
    const asksCity = viewer.homeCity && !viewer.cityConfirmed;
    return {
      sealEngraving: 'tone',
      memorialAvatars: await memorialAvatars(store),
      needsBirthDate: !viewer.birthDate,
      answered: { gender: viewer.gender !== null },
      locale: viewer.locale ?? 'en',
      ...(asksCity && { confirmCity: viewer.homeCity }),
    };
  });

  app.post('/api/mobile/age', async (request) => {
    const { viewer } = request;
    const answer = read(age, request.body);
    // Too young is an ordinary answer here, `allowed: false`, where the profile route throws a
    // 422.
    return { allowed: await acceptAge(viewer, answer.birthDate) };
  });

  app.post('/api/mobile/session-city', async (request) => {
    const { viewer } = request;
    const place = read(city, request.body);
    // To confirm without having a home city finds nothing, so nothing is written.
    const found = 'confirm' in place ? viewer.homeCity : nearestCity(place.latitude, place.longitude);
    if (!found) return {};
    await store.run(sql`UPDATE user SET homeCity = ${found}, cityConfirmed = 1 WHERE id = ${viewer.id}`);
    // Compares with the city from before the update: only a change is reported.
    return found === viewer.homeCity ? {} : { updated: found };
  });
}
