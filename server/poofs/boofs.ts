import type { BoofAudience, BoofAudio } from '@/poofs/boof';
import { clock, DAY } from '../base/clock';
import type { House } from '../base/house';
import { gone } from '../base/refusal';
import { anyOf, type Sql, sql } from '../base/sql';
import { newId, type Store } from '../base/store';
import { type FileKind, keepFiles } from '../files/files';
import { withdraw } from '../notifications/notify';
import { hiddenFrom } from '../people/blocks';
import { inAudience, type Reader } from '../timeline/access';

/**
 * `boofView.seenAt` may lie ahead: from then on the author is told of a fetched photo, even if the app never says so.
 * Until one `isInSight` it may have got lost on its way, and opens again.
 * `pastBoof` tells who was shown a Poof that has gone, for the reports that come late.
 */
export const tables = `
  CREATE TABLE boof (
    id TEXT PRIMARY KEY,
    authorId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    audience TEXT NOT NULL,
    photo TEXT NOT NULL,
    caption TEXT,
    viewSeconds INTEGER NOT NULL,
    audio TEXT,
    createdAt TEXT NOT NULL
  );
  CREATE INDEX boofsOf ON boof (authorId, createdAt);
  CREATE TABLE boofRecipient (
    boofId TEXT NOT NULL REFERENCES boof ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    PRIMARY KEY (boofId, userId)
  ) WITHOUT ROWID;
  CREATE TABLE boofView (
    boofId TEXT NOT NULL REFERENCES boof ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    seenAt TEXT NOT NULL,
    isInSight INTEGER NOT NULL DEFAULT 1,
    PRIMARY KEY (boofId, userId)
  ) WITHOUT ROWID;
  CREATE TABLE boofReaction (
    boofId TEXT NOT NULL REFERENCES boof ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    kind TEXT NOT NULL,
    PRIMARY KEY (boofId, userId)
  ) WITHOUT ROWID;
  CREATE TABLE boofCapture (
    boofId TEXT NOT NULL REFERENCES boof ON DELETE CASCADE,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    kind TEXT NOT NULL,
    PRIMARY KEY (boofId, userId, kind)
  );
  CREATE TABLE boofReply (
    id TEXT PRIMARY KEY,
    boofId TEXT NOT NULL REFERENCES boof ON DELETE CASCADE,
    threadViewerId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    senderId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    text TEXT NOT NULL
  );
  CREATE INDEX boofThread ON boofReply (boofId, threadViewerId);
  CREATE TABLE boofReport (
    boofId TEXT NOT NULL,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    reportedId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    reason TEXT NOT NULL,
    caption TEXT,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (boofId, userId)
  );
  CREATE TABLE pastBoof (
    boofId TEXT NOT NULL,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    authorId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    caption TEXT,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (boofId, userId)
  );
`;

export const MOST_ACTIVE = 8;
/** A phone may have been without a connection for so long. */
const LATEST_REPORT = 30 * DAY;

export interface StoredBoof {
  id: string;
  authorId: string;
  photo: string;
  caption: string | null;
  viewSeconds: number;
}

export const isActive = (now = clock.now()): Sql => sql`boof.createdAt > ${new Date(now - DAY)}`;

export const boofPhotos: FileKind = {
  name: 'boofPhoto',
  media: ['photo'],
  lasts: (id) => sql`EXISTS (SELECT 1 FROM boof WHERE boof.id = ${id} AND ${isActive()})`,
  seenBy: 'nobody',
};

/** Whether a Poof is meant for somebody, seen or not, as a condition over `boof`. */
export function meantFor(reader: Reader): Sql {
  const { id } = reader;
  const isPicked = sql`EXISTS (SELECT 1 FROM boofRecipient WHERE boofId = boof.id AND userId = friendId)`;
  return sql`(${isActive(clock.latest())} AND (boof.authorId = ${id} OR (${inAudience(reader, sql`boof`, isPicked)}
    AND boof.authorId NOT IN ${hiddenFrom(id)})))`;
}

export const seenBy = (userId: string): Sql => sql`EXISTS (SELECT 1 FROM boofView
  WHERE boofView.boofId = boof.id AND boofView.userId = ${userId} AND isInSight AND seenAt <= ${clock.date()})`;

export const vanished = (status = 410) => gone('This Poof has vanished.', status);

export const findBoof = (store: Store, reader: Reader, id: string) =>
  store.get<StoredBoof>(
    sql`SELECT id, authorId, photo, caption, viewSeconds FROM boof WHERE id = ${id} AND ${meantFor(reader)}`,
  );

/** A Poof of other people is refused like one that is over, so that nobody learns of it. */
export async function boofFor(store: Store, reader: Reader, id: string): Promise<StoredBoof> {
  const boof = await findBoof(store, reader, id);
  if (!boof) throw vanished();
  return boof;
}

export type ShownBoof = Pick<StoredBoof, 'id' | 'authorId' | 'caption'>;

/** The same for one whose photo somebody was given, whatever has become of it and of the two since. */
export async function boofShownTo(store: Store, reader: Reader, boofId: string): Promise<ShownBoof> {
  const shown = await store.get<ShownBoof>(
    sql`SELECT id, authorId, caption FROM boof JOIN boofView ON boofId = id
        WHERE id = ${boofId} AND userId = ${reader.id}
      UNION ALL SELECT boofId, authorId, caption FROM pastBoof WHERE boofId = ${boofId} AND userId = ${reader.id}`,
  );
  return shown ?? boofFor(store, reader, boofId);
}

export async function hasSeen(store: Store, userId: string, boofId: string): Promise<boolean> {
  return (await store.get(sql`SELECT 1 FROM boof WHERE id = ${boofId} AND ${seenBy(userId)}`)) !== undefined;
}

/** The Poof counts as seen from this time on, unless it does so earlier already. */
export const markSeen = (store: Store, boofId: string, userId: string, at: Date, isInSight = true) =>
  store.run(sql`INSERT INTO boofView (boofId, userId, seenAt, isInSight)
    VALUES (${boofId}, ${userId}, ${at}, ${Number(isInSight)})
    ON CONFLICT DO UPDATE SET seenAt = min(seenAt, excluded.seenAt), isInSight = max(isInSight, excluded.isInSight)`);

export interface NewBoof {
  authorId: string;
  audience: BoofAudience;
  photo: string;
  viewSeconds: number;
  caption?: string;
  audio?: BoofAudio;
  recipientIds?: string[];
  createdAt?: Date;
}

/** Adds a Poof, or brings one up to date that was sent before. */
export function addBoof(store: Store, boof: NewBoof, id = newId()): Promise<string> {
  const { authorId, photo, audio, recipientIds = [], createdAt = clock.date() } = boof;
  return store.transaction(async () => {
    await store.batch([
      sql`INSERT INTO boof (id, authorId, audience, photo, caption, viewSeconds, audio, createdAt)
        VALUES (${id}, ${authorId}, ${boof.audience}, ${photo}, ${boof.caption || null}, ${boof.viewSeconds},
          ${audio && JSON.stringify(audio)}, ${createdAt})
        ON CONFLICT (id) DO UPDATE SET audience = excluded.audience, photo = excluded.photo,
          caption = excluded.caption, viewSeconds = excluded.viewSeconds, audio = excluded.audio`,
      sql`DELETE FROM boofRecipient WHERE boofId = ${id}`,
      sql`INSERT OR IGNORE INTO boofRecipient (boofId, userId) SELECT ${id}, value FROM ${anyOf(recipientIds)}`,
    ]);
    await keepFiles(store, boofPhotos, { id, ownerId: authorId }, [photo]);
    return id;
  });
}

/** Ends the Poofs that fit a condition. The words of their replies leave the inboxes too; the sweep takes the files. */
export function removeBoofs(house: House, which: Sql): Promise<void> {
  const { store } = house;
  return store.transaction(async () => {
    const replied = await store.all<{ about: string; actorId: string }>(
      sql`SELECT DISTINCT boofId AS about, senderId AS actorId FROM boofReply JOIN boof ON boof.id = boofId
        WHERE ${which}`,
    );
    for (const deed of replied) await withdraw(house, { type: 'boof_reply', ...deed });
    await store.run(sql`INSERT INTO pastBoof (boofId, userId, authorId, caption, createdAt)
      SELECT id, userId, authorId, caption, createdAt FROM boof JOIN boofView ON boofId = id WHERE ${which}`);
    await store.run(sql`DELETE FROM boof WHERE ${which}`);
  });
}

/** Its words last no longer than the day that was theirs. */
export const forgetPast = (store: Store) =>
  store.batch([
    sql`UPDATE pastBoof SET caption = NULL WHERE caption IS NOT NULL AND createdAt <= ${new Date(clock.now() - DAY)}`,
    sql`DELETE FROM pastBoof WHERE createdAt <= ${new Date(clock.now() - LATEST_REPORT)}`,
  ]);
