import { existsSync } from 'node:fs';
import path from 'node:path';
import { NO_FILE } from '@/core/outgoing/key';
import { Refusal } from '../base/refusal';
import { anyOf, type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';

/**
 * A file belongs to whoever sent it, and lives as long as something uses it: a new portrait is used by the profile
 * and by the post that tells of it. However its row goes, by a cascade too, the sweep learns of it in `endedFile`.
 */
export const tables = `
  CREATE TABLE file (
    name TEXT PRIMARY KEY,
    ownerId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    media TEXT NOT NULL,
    createdAt TEXT NOT NULL
  ) WITHOUT ROWID;
  CREATE TABLE fileUse (
    name TEXT NOT NULL REFERENCES file ON DELETE CASCADE,
    kind TEXT NOT NULL,
    subjectId TEXT NOT NULL,
    PRIMARY KEY (name, kind, subjectId)
  ) WITHOUT ROWID;
  CREATE INDEX filesOf ON fileUse (kind, subjectId);
  CREATE TABLE endedFile (name TEXT NOT NULL);

  CREATE TRIGGER lastUseEnds AFTER DELETE ON fileUse
    WHEN NOT EXISTS (SELECT 1 FROM fileUse WHERE name = old.name)
    BEGIN DELETE FROM file WHERE name = old.name; END;
  CREATE TRIGGER fileEnds AFTER DELETE ON file
    BEGIN INSERT INTO endedFile (name) VALUES (old.name); END;
`;

/** What is "sealed" was encrypted by the sender: the server keeps it without looking inside. */
export type Media = 'photo' | 'video' | 'sound' | 'sealed';

/**
 * An area's rule for the files of one kind of thing; the area lists it under `files`. Both conditions are given
 * the thing's id, and are asked anew at every request.
 */
export interface FileKind {
  name: string;
  media: Media[];
  /** Whether the thing is still there. Once it is not, its files are removed. */
  lasts(id: Sql): Sql;
  /**
   * Who gets the file at its address. "anybody" needs no sign-in and so no signed address; "nobody" is for files
   * that a route of the area hands out with `sendFile`.
   */
  seenBy: 'anybody' | 'nobody' | ((viewer: Viewer, id: Sql) => Sql);
}

/**
 * Pictures of the demo lie in the source tree; they are everybody's, and are served beside the uploads. The server runs
 * from one file, so nothing is found from the place of its module.
 */
export const DEMO_PICTURES = path.resolve('server/demo/pictures');

export const uploadsIn = (dataDir: string) => path.join(dataDir, 'uploads');

/** The file that an address means, signed or not. */
export function fileAt(address: string | null | undefined): { name: string; isDemo: boolean } | undefined {
  const [, demo, upload] =
    /^(?:\/tv)?\/uploads\/(?:demo\/([\w/-]+\.\w+)|([\w-]+\.\w+))(?:\?|$)/.exec(address ?? '') ?? [];
  return demo || upload ? { name: demo ?? upload, isDemo: Boolean(demo) } : undefined;
}

const didNotArrive = () => new Refusal(422, 'This file did not reach us. Please add it again.', NO_FILE);

/**
 * Says which files a thing has from now on, and lets go of those it had before. Refuses an address that is not an
 * upload of this owner, or of the wrong media. Call it in the transaction that writes the thing.
 */
export async function keepFiles(
  store: Store,
  kind: FileKind,
  { id, ownerId }: { id: string; ownerId: string },
  addresses: (string | null | undefined)[],
): Promise<void> {
  const names = new Set<string>();
  for (const address of addresses.filter(Boolean)) {
    const file = fileAt(address);
    if (!file || (file.isDemo && !existsSync(path.join(DEMO_PICTURES, file.name)))) throw didNotArrive();
    if (!file.isDemo) names.add(file.name);
  }
  const wanted = anyOf([...names]);
  await store.transaction(async () => {
    const own = await store.all(
      sql`SELECT 1 FROM file WHERE name IN ${wanted} AND ownerId = ${ownerId} AND media IN ${anyOf(kind.media)}`,
    );
    if (own.length < names.size) throw didNotArrive();
    await store.batch([
      sql`INSERT OR IGNORE INTO fileUse (name, kind, subjectId) SELECT value, ${kind.name}, ${id} FROM ${wanted}`,
      sql`DELETE FROM fileUse WHERE kind = ${kind.name} AND subjectId = ${id} AND name NOT IN ${wanted}`,
    ]);
  });
}
