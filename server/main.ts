import type { AddressInfo } from 'node:net';
import path from 'node:path';
import { createServer } from './app';
import { DEMO_STORYTELLER } from './arcade/demo';
import { forgetData } from './base/folder';
import { bySmtp, toConsole } from './base/mail';
import { sql } from './base/sql';
import { CannotStart, remedyFor } from './base/trouble';
import { base32, DEMO_PASSWORD, DEMO_PEOPLE, DEMO_TOTP_SECRET } from './demo/people';
import { seedDemo } from './demo/seed';
import { DEMO_PIN } from './messages/demo/keys';
import { DEMO_FRIEND_CODE } from './profiles/demo';
import { hasAdmin } from './support/admins';

const {
  HOST = '127.0.0.1',
  PORT = '4600',
  TRUSTED_PROXIES,
  DATA_DIR = '.data',
  DATABASE_URL,
  RELEASES_DIR,
  MAIL_FROM,
  STUN_URLS,
  TURN_URLS,
  TURN_SECRET,
  WEB_DIR = 'dist/web',
  DEMO,
  TEST_DOOR,
} = process.env;

const DEMO_MAIL = '%@demo.example';

const dataDir = path.resolve(DATA_DIR);

function explain(error: unknown): never {
  console.error(remedyFor(error, { dataDir, port: PORT }));
  process.exit(1);
}

/** Without its beginning "zemb.example:4600" would be an address of the kind "zemb.example". */
function addressIn(setting: 'PUBLIC_ORIGIN' | 'SMTP_URL', example: string): string | undefined {
  const address = process.env[setting] || undefined;
  const [kind] = example.split(':');
  if (address && !(URL.canParse(address) && new RegExp(`^${kind}s?://`, 'i').test(address)))
    explain(new CannotStart(`${setting} must be a whole address, such as ${example}`));
  return address;
}

const publicOrigin = addressIn('PUBLIC_ORIGIN', 'http://192.168.1.20:4600');
const smtpUrl = addressIn(
  'SMTP_URL',
  'smtp://user:password@host, with %23 for a # and %2F for a / in the password',
);
const sender = MAIL_FROM ?? `Zemb <no-reply@${new URL(publicOrigin ?? 'http://localhost').hostname}>`;

if (process.argv.includes('--fresh')) {
  if (DATABASE_URL) explain(new CannotStart('"--fresh" forgets a database file, not one behind an address.'));
  await forgetData(dataDir).catch(explain);
}

const app = await createServer({
  dataDir,
  databaseUrl: DATABASE_URL,
  releasesDir: RELEASES_DIR,
  webDir: path.resolve(WEB_DIR),
  publicOrigin,
  trustedProxies: TRUSTED_PROXIES,
  ice: { stunUrls: STUN_URLS, turnUrls: TURN_URLS, turnSecret: TURN_SECRET },
  testDoor: TEST_DOOR === '1',
  unlimitedTries: TEST_DOOR === '1',
  quickPasswords: TEST_DOOR === '1',
  isShortLived: TEST_DOOR === '1',
  onMail: smtpUrl ? bySmtp(smtpUrl, sender) : toConsole,
}).catch(explain);

async function open() {
  const { store } = app.house;
  // A folder in which the demo was tried first still has its people. Everybody knows their password, and one is an admin.
  if (DEMO === '0')
    await store.run(sql`UPDATE user SET restricted = 1 WHERE email LIKE ${DEMO_MAIL} AND NOT restricted`);
  const isEmpty = !(await store.get(sql`SELECT 1 FROM user LIMIT 1`));
  if (DEMO === '1' && isEmpty) await seedDemo(app.house);
  await app.listen({ port: Number(PORT), host: HOST });
}

await open().catch(explain);
const { port } = app.server.address() as AddressInfo;
console.log(`\nZemb is at ${publicOrigin ?? `http://localhost:${process.env.PUBLIC_PORT ?? port}`}\n`);
// Some go: an address that is never confirmed, or an account that was deleted. A circle of one's own has none left open.
const demoPeople = await app.house.store.all<{ username: string; restricted: number }>(
  sql`SELECT username, restricted FROM user WHERE email LIKE ${DEMO_MAIL}`,
);
if (DEMO === '1' && demoPeople.some(({ restricted }) => !restricted)) {
  console.log(`Sign in as any of these, with the password ${DEMO_PASSWORD}`);
  for (const { username, displayName, note } of DEMO_PEOPLE) {
    if (demoPeople.some((person) => person.username === username))
      console.log(`  ${username.padEnd(12)} ${displayName}${note ? `  (${note})` : ''}`);
  }
  console.log(`Their Message PIN, which opens their conversations on a new device: ${DEMO_PIN}`);
  console.log(
    `At a BOTC table that ${DEMO_STORYTELLER} opens, he is the Storyteller; one is waiting for him.`,
  );
  console.log(`Friend code of reem_sings: ${DEMO_FRIEND_CODE}`);
  console.log(`Secret for the authenticator app of jonas_reed: ${base32(DEMO_TOTP_SECRET)}\n`);
}

if (!(await hasAdmin(app.house.store))) {
  console.log('Nobody answers Support yet. Once you have an account: npm run admin -- USERNAME\n');
}

// A terminal and a service manager signal this process and the one that started it, which passes its own on: the second
// signal must not cut the end short.
await new Promise((stop) => {
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stop);
});
await app.close();
process.exit(0);
