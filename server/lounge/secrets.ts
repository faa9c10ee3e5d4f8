/**
 * Words that root hides in the shell. A drop is a command with an output, and its clue shows for a week. The entry key
 * is one riddle at a time: only root reads its clue and passes it on, and its answer is typed as one word.
 */
import { createHmac } from 'node:crypto';
import { GUEST_WORDS, type HiddenCommandResult, type LoungeViews, MEMBER_WORDS } from '@/lounge/loungeTypes';
import { clock, DAY } from '../base/clock';
import type { House } from '../base/house';
import { notFound, Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { earning, type Member, needRoot } from './members';
import { POINTS } from './points';

export const secretTables = `
  CREATE TABLE loungeDrop (
    command TEXT PRIMARY KEY,
    authorId TEXT REFERENCES user ON DELETE SET NULL,
    clue TEXT NOT NULL,
    response TEXT NOT NULL,
    createdAt TEXT NOT NULL
  );
  CREATE TABLE loungeFind (
    command TEXT NOT NULL REFERENCES loungeDrop ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    first INTEGER NOT NULL,
    PRIMARY KEY (command, userId)
  ) WITHOUT ROWID;
  CREATE TABLE loungeKey (
    answerDigest TEXT PRIMARY KEY,
    authorId TEXT REFERENCES user ON DELETE SET NULL,
    clue TEXT NOT NULL
  );
  CREATE TABLE loungeKeyHolder (
    answerDigest TEXT NOT NULL REFERENCES loungeKey ON DELETE CASCADE,
    userId TEXT PRIMARY KEY REFERENCES user ON DELETE CASCADE
  );
`;

const CLUE_SHOWS = 7 * DAY;
const SHELL_WORDS: string[] = [...GUEST_WORDS, ...MEMBER_WORDS];

const asWord = (text: string) => text.toLowerCase().replace(/\s/g, '');
const digestOf = ({ secret }: House, word: string) =>
  createHmac('sha256', secret).update(`lounge key ${word}`).digest('base64url');

/** A word can mean only one thing. */
async function needUnused(house: House, word: string) {
  const isUsed = await house.store.get(sql`SELECT 1 FROM loungeDrop WHERE command = ${word}
    UNION ALL SELECT 1 FROM loungeKey WHERE answerDigest = ${digestOf(house, word)}`);
  if (isUsed || SHELL_WORDS.includes(word)) throw new Refusal(409, 'That word is taken.');
}

export async function setKey(
  house: House,
  member: Member,
  { clue, answer }: Record<'clue' | 'answer', string>,
) {
  needRoot(member);
  await house.store.run(sql`DELETE FROM loungeKey`);
  await needUnused(house, asWord(answer));
  await house.store.run(sql`INSERT INTO loungeKey (answerDigest, authorId, clue)
    VALUES (${digestOf(house, asWord(answer))}, ${member.id}, ${clue})`);
}

export async function armDrop(
  house: House,
  member: Member,
  { command, clue, response }: Record<'command' | 'clue' | 'response', string>,
) {
  needRoot(member);
  if (/\s/.test(command)) throw new Refusal(400, 'A hidden command is one word.');
  await needUnused(house, asWord(command));
  await house.store.run(sql`INSERT INTO loungeDrop (command, authorId, clue, response, createdAt)
    VALUES (${asWord(command)}, ${member.id}, ${clue}, ${response}, ${clock.date()})`);
}

export async function keyClue(store: Store, member: Member): Promise<LoungeViews['key']> {
  needRoot(member);
  return (await store.get<{ clue: string }>(sql`SELECT clue FROM loungeKey`)) ?? {};
}

export async function dropClue(store: Store): Promise<LoungeViews['drop']> {
  const newest = await store.get<LoungeViews['drop']>(sql`SELECT clue,
      (SELECT count(*) FROM loungeFind WHERE loungeFind.command = loungeDrop.command) AS finders
    FROM loungeDrop WHERE createdAt > ${new Date(clock.now() - CLUE_SHOWS)} ORDER BY rowid DESC LIMIT 1`);
  return newest ?? { finders: 0 };
}

export async function findsOf(store: Store, member: Member) {
  const found = await store.all<{ command: string; first: number }>(
    sql`SELECT command, first FROM loungeFind WHERE userId = ${member.id}`,
  );
  return {
    finds: found.map(({ command }) => command),
    firsts: found.filter(({ first }) => first).map(({ command }) => command),
  };
}

async function turnKey(house: House, member: Member, word: string): Promise<HiddenCommandResult> {
  const { store } = house;
  const digest = digestOf(house, word);
  const key = await store.get<{ authorId: string }>(
    sql`SELECT authorId FROM loungeKey WHERE answerDigest = ${digest}`,
  );
  if (!key) throw notFound('There is no such command.');
  const isNew =
    key.authorId !== member.id &&
    (await store.run(
      sql`INSERT OR IGNORE INTO loungeKeyHolder (answerDigest, userId) VALUES (${digest}, ${member.id})`,
    ));
  if (!isNew) return { output: 'You hold this key already.' };
  await store.batch([
    sql`UPDATE loungeMember SET keys = keys + 1 WHERE userId = ${member.id}`,
    earning(member.id, POINTS.key),
  ]);
  return { output: `The key turns. +${POINTS.key} pts` };
}

/** Nobody earns anything by a word of their own. */
export async function runHidden(house: House, member: Member, typed: string): Promise<HiddenCommandResult> {
  const { store } = house;
  const command = asWord(typed);
  const drop = await store.get<{
    authorId: string;
    response: string;
    isFound: number;
  }>(sql`SELECT authorId, response,
    EXISTS (SELECT 1 FROM loungeFind WHERE command = ${command}) AS isFound FROM loungeDrop WHERE command = ${command}`);
  if (!drop) return turnKey(house, member, command);
  const first = !drop.isFound;
  const fresh =
    drop.authorId !== member.id &&
    (await store.run(
      sql`INSERT OR IGNORE INTO loungeFind (command, userId, first) VALUES (${command}, ${member.id}, ${first})`,
    )) > 0;
  if (fresh) await store.run(earning(member.id, first ? POINTS.firstFind : POINTS.laterFind));
  return { output: drop.response, fresh, first: fresh && first };
}
