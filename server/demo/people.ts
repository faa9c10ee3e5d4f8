/*
 * Writes accounts straight into the tables and fills the demo with a fixed cast. seedPeople first
 * creates every person and collects their ids by username, then makes the friendships, and last
 * sets what needs both: covers, inner circles and extras. createPerson does the work for one
 * person, and password hashes are shared between calls through a map that lives as long as the
 * module.
 */
import { symmetricEncrypt } from 'better-auth/crypto';
import { searchable } from '@/core/searchable';
import { clock, DAY } from '../base/clock';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import { newId } from '../base/store';
import { befriend, restrict } from '../people/friends';

/** The people of the demo. All are made up. */
export interface DemoPerson {
  username: string;
  displayName: string;
  gender: 'male' | 'female';
  locale: 'en' | 'ar-SA';
  homeCity: string;
  /**
   * One role fills different columns in createPerson: management sets isAdmin and
   * verifiedManagement, it and investor each set their own verified column, and silver, gold and
   * partner go into donorTier.
   */
  role?: 'management' | 'it' | 'investor' | 'silver' | 'gold' | 'partner';
  /**
   * createPerson acts on unverified, restricted and two-factor alone. The other notes change
   * nothing there, but seedPeople gives no friends to anybody with a note other than two-factor.
   */
  note?: 'unverified' | 'restricted' | 'two-factor' | 'newcomer' | 'public figure' | 'memorial';
}

export const DEMO_PASSWORD = 'demo-evening';

/** A fixed secret, so that an authenticator app can be set up for the demo. */
export const DEMO_TOTP_SECRET = 'zembdemozembdemozembdemozembdemo';

/** A secret as authenticator apps take it, in letters and digits of five bits each. */
export function base32(secret: string): string {
  // `toString(2)` drops leading zeros, so each byte is filled up to eight bits; otherwise all
  // later groups of five would shift.
  const bits = [...Buffer.from(secret)].map((byte) => byte.toString(2).padStart(8, '0')).join('');
  // `match` gives null for an empty text, which then becomes an empty result.
  const fives = bits.match(/.{1,5}/g) ?? [];
  // The last group may be short and is filled with zeros on the right. For "z" the bits 01111010
  // split into 01111 and 010, which becomes 01000: positions 15 and 8, so "PI". No "=" signs are
  // added at the end.
  return fives
    .map((five) => 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567'[Number.parseInt(five.padEnd(5, '0'), 2)])
    .join('');
}

/**
 * The order matters. seedPeople passes each index to demoBirthday: index 0 has a birthday in 9
 * days, index 1 had one 2 days ago, index 2 had one 13 days ago. Somebody added in the middle
 * moves the birthdays of all who follow.
 */
export const DEMO_PEOPLE: DemoPerson[] = [
  {
    username: 'layla_n',
    displayName: 'Layla',
    gender: 'female',
    locale: 'en',
    homeCity: 'Riyadh',
    role: 'gold',
  },
  { username: 'sami_waves', displayName: 'Sami', gender: 'male', locale: 'en', homeCity: 'Jeddah' },
  { username: 'noura_k', displayName: 'نورة', gender: 'female', locale: 'ar-SA', homeCity: 'Riyadh' },
  {
    username: 'tariq_b',
    displayName: 'طارق',
    gender: 'male',
    locale: 'ar-SA',
    homeCity: 'Dammam',
    role: 'it',
  },
  {
    username: 'maya_rose',
    displayName: 'Maya',
    gender: 'female',
    locale: 'en',
    homeCity: 'Dubai',
    role: 'silver',
  },
  { username: 'omar_dunes', displayName: 'Omar', gender: 'male', locale: 'en', homeCity: 'Muscat' },
  { username: 'hind_s', displayName: 'هند', gender: 'female', locale: 'ar-SA', homeCity: 'Abha' },
  { username: 'yousef_q', displayName: 'يوسف', gender: 'male', locale: 'ar-SA', homeCity: 'Kuwait City' },
  {
    username: 'clara_mint',
    displayName: 'Clara',
    gender: 'female',
    locale: 'en',
    homeCity: 'Berlin',
    role: 'investor',
  },
  {
    username: 'jonas_reed',
    displayName: 'Jonas',
    gender: 'male',
    locale: 'en',
    homeCity: 'London',
    note: 'two-factor',
  },
  {
    username: 'rami_new',
    displayName: 'Rami',
    gender: 'male',
    locale: 'en',
    homeCity: 'Amman',
    note: 'unverified',
  },
  {
    username: 'zemb_house',
    displayName: 'Zemb',
    gender: 'female',
    locale: 'en',
    homeCity: 'Riyadh',
    role: 'management',
  },
  {
    username: 'dana_shut',
    displayName: 'Dana',
    gender: 'female',
    locale: 'en',
    homeCity: 'Doha',
    note: 'restricted',
  },
  {
    username: 'reem_sings',
    displayName: 'Reem',
    gender: 'female',
    locale: 'en',
    homeCity: 'Jeddah',
    note: 'public figure',
  },
  {
    username: 'abu_salem',
    displayName: 'أبو سالم',
    gender: 'male',
    locale: 'ar-SA',
    homeCity: 'Abha',
    note: 'memorial',
  },
  {
    username: 'faisal_m',
    displayName: 'فيصل',
    gender: 'male',
    locale: 'ar-SA',
    homeCity: 'Riyadh',
    note: 'newcomer',
  },
  {
    username: 'lina_park',
    displayName: 'Lina',
    gender: 'female',
    locale: 'en',
    homeCity: 'London',
    note: 'newcomer',
  },
];

/**
 * Only the username is required. createPerson fills in an address made from it, the demo password,
 * a birthday half a year away, female and English where these are left out.
 */
export interface NewPerson extends Partial<Omit<DemoPerson, 'username'>> {
  username: string;
  email?: string;
  password?: string;
  image?: string;
  birthDate?: string;
}

/** Birthdays spread over the year: the second person's was two days ago, as the demo's timeline says. */
export const demoBirthday = (index: number) =>
  new Date(clock.now() - (2 + 11 * (index - 1)) * DAY).toISOString().replace(/^\d+(.{6}).*/, '1996$1');

/** Half a year away: nobody whom a test makes has their birthday on the day on which it runs. */
const ordinaryBirthday = () =>
  new Date(clock.now() + 182 * DAY).toISOString().replace(/^\d+(.{6}).*/, '1996$1');

/** Makes an account that can sign in at once. Demo and tests make theirs here. */
export async function createPerson(house: House, person: NewPerson): Promise<string> {
  const { store } = house;
  const id = newId();
  const now = clock.date();
  const { role, note } = person;
  // The hash is awaited while this list is still being built, so neither row is written before it
  // is ready. The user comes first because the account row refers to it.
  await store.batch([
    sql`INSERT INTO user (id, name, email, emailVerified, image, createdAt, updatedAt, username, displayUsername,
        displayName, searchName, gender, birthDate, locale, homeCity, cityConfirmed, isPrivate, isAdmin, isPrime, restricted,
        allowsRezemb, cardUsername, verifiedManagement, verifiedIT, verifiedInvestor, donorTier, twoFactorEnabled)
      VALUES (${id}, ${person.username}, ${person.email ?? `${person.username}@demo.example`},
        ${note !== 'unverified'}, ${person.image}, ${now}, ${now}, ${person.username}, ${person.username},
        ${person.displayName}, ${searchable(person.displayName ?? '')}, ${person.gender ?? 'female'}, ${person.birthDate ?? ordinaryBirthday()}, ${person.locale ?? 'en'},
        ${person.homeCity}, 1, 0, ${role === 'management'}, 0, 0, 1, 1, ${role === 'management'}, ${role === 'it'},
        ${role === 'investor'}, ${role === 'silver' || role === 'gold' || role === 'partner' ? role : null}, 0)`,
    sql`INSERT INTO account (id, accountId, providerId, userId, password, createdAt, updatedAt)
      VALUES (${newId()}, ${id}, 'credential', ${id}, ${await hashOf(house, person.password ?? DEMO_PASSWORD)}, ${now}, ${now})`,
  ]);
  // Arabic readers also get a stored preference beside the locale column. Its value is JSON, so
  // the quotation marks are part of what is stored.
  if (person.locale === 'ar-SA') {
    const chosen = JSON.stringify(person.locale);
    await store.run(sql`INSERT INTO preference (userId, name, value) VALUES (${id}, ${'locale'}, ${chosen})`);
  }
  // Both steps change the user inserted above, where twoFactorEnabled and restricted start at 0,
  // so they have to come after the batch.
  if (note === 'two-factor') await requireCode(house, id);
  if (note === 'restricted') await restrict(store, id);
  return id;
}

/** Hashing is slow on purpose; a dozen people with one demo password need it once. */
const hashes = new Map<string, Promise<string>>();

function hashOf(house: House, password: string): Promise<string> {
  const held = hashes.get(password);
  if (held) return held;
  const hash = house.auth.$context.then((context) => context.password.hash(password));
  // The promise is kept, not its result, and no await comes before this line. Calls that overlap
  // with the same password therefore wait for one hash. The key is the password alone, so the map
  // is shared by every house in the process.
  hashes.set(password, hash);
  return hash;
}

async function requireCode(house: House, userId: string) {
  const { secretConfig } = await house.auth.$context;
  // Encrypted under the key that the auth context itself holds; with another key auth could not
  // read the secret back when a code is checked.
  const secret = await symmetricEncrypt({ key: secretConfig, data: DEMO_TOTP_SECRET });
  await house.store.batch([
    sql`UPDATE user SET twoFactorEnabled = 1 WHERE id = ${userId}`,
    sql`INSERT INTO twoFactor (id, secret, backupCodes, userId, verified, failedVerificationCount)
      VALUES (${newId()}, ${secret}, '', ${userId}, 1, 0)`,
  ]);
}

const PORTRAITS = '/uploads/demo/people';
/** Two live where their cover is; for everybody else one was drawn under their own name. */
const COVERS: Record<string, string> = { omar_dunes: 'posts/dunes', hind_s: 'posts/mountains' };

/**
 * The path has no "/uploads/" in front; seedPeople adds it. omar_dunes gives
 * demo/posts/dunes.webp, layla_n gives demo/covers/layla_n.webp.
 */
export const coverOf = (username: string) => `demo/${COVERS[username] ?? `covers/${username}`}.webp`;

/** Who keeps whom in the inner circle. */
const CIRCLES: Record<string, string[]> = {
  layla_n: ['maya_rose', 'noura_k', 'sami_waves'],
  noura_k: ['hind_s', 'layla_n'],
  omar_dunes: ['yousef_q'],
};

/** Everybody in good standing is friends with nearly everybody; Clara and Yousef have yet to meet. */
export async function seedPeople(house: House): Promise<Record<string, string>> {
  const { store } = house;
  const ids: Record<string, string> = {};
  for (const [index, person] of DEMO_PEOPLE.entries()) {
    ids[person.username] = await createPerson(house, {
      ...person,
      birthDate: demoBirthday(index),
      image: `${PORTRAITS}/${person.username}.webp`,
    });
  }
  // Ten of the seventeen remain. Left out are the management account and whoever is unverified,
  // restricted, a newcomer, a public figure or a memorial.
  const friends = DEMO_PEOPLE.filter(
    ({ note, role }) => (!note || note === 'two-factor') && role !== 'management',
  );
  for (const [index, one] of friends.entries()) {
    // Starting after `one` visits each pair once: ten people make 45 pairs, and with the one
    // skipped below 44 friendships.
    for (const other of friends.slice(index + 1)) {
      // Checking one direction is enough, because Yousef stands before Clara in DEMO_PEOPLE.
      if (one.username === 'yousef_q' && other.username === 'clara_mint') continue;
      await befriend(store, ids[one.username], ids[other.username]);
    }
  }
  // The inner circle is an update of friendship rows, so it would change nothing if it ran before
  // the loop above. It also marks one direction only: Layla keeps Maya in her circle, while Maya
  // keeps nobody. A name added to CIRCLES has to be among the friends.
  await store.batch([
    ...DEMO_PEOPLE.map(
      ({ username }) =>
        sql`UPDATE user SET coverUrl = ${`/uploads/${coverOf(username)}`} WHERE id = ${ids[username]}`,
    ),
    ...Object.entries(CIRCLES).flatMap(([username, members]) =>
      members.map(
        (member) => sql`UPDATE friendship SET innerCircle = 1
          WHERE userId = ${ids[username]} AND friendId = ${ids[member]}`,
      ),
    ),
    sql`UPDATE user SET isPrime = 1 WHERE id IN (${ids.layla_n}, ${ids.maya_rose})`,
    sql`UPDATE user SET flock = 'chickens' WHERE id = ${ids.tariq_b}`,
  ]);
  return ids;
}
