/*
 * Sends a person their data as a zip that is written while it is downloaded. The full export joins
 * a readme, one JSON file for each table that ownRows finds and the person's files; the photo
 * export takes the photos alone. Both routes make a list of entries and hand it to sendArchive,
 * which opens their contents one after another.
 */
import { createReadStream } from 'node:fs';
import path from 'node:path';
import { type PassThrough, Readable } from 'node:stream';
import { setImmediate } from 'node:timers/promises';
import type { FastifyInstance, FastifyReply } from 'fastify';
import { ZipFile } from 'yazl';
import type { TitleKind } from '@/watching/title/titleDocument';
import type { House } from '../../base/house';
import { type Sql, sql } from '../../base/sql';
import type { Store } from '../../base/store';
import { DEMO_PICTURES, fileAt, uploadsIn } from '../../files/files';
import { catalogue } from '../../titles/catalogue';
import { demand, rightsOf } from '../rights';
import { ownRows } from './ownRows';

const ROWS_AT_ONCE = 1000;

const FOLDERS: Record<string, string> = {
  photo: 'photos',
  video: 'videos',
  sound: 'recordings',
  sealed: 'encrypted',
};

const README = `Your Zemb data

data/       what Zemb holds about you, one file for each kind of record
photos/, videos/, recordings/   what you sent
encrypted/  files of your private messages. Like the messages themselves, only your devices can open them.

Passwords, sign-ins, keys and what other people wrote are left out, but for the answers that Support sent you.
`;

/** One file of an archive. It is opened only when its turn has come. */
interface Entry {
  name: string;
  compress: boolean;
  /**
   * A function and not the content itself, so that listing an entry reads nothing yet.
   */
  content(): AsyncIterable<string | Buffer> | string[];
}

type Row = { titleId?: undefined } | { titleId: string; kind: TitleKind };

/** Outside Zemb nobody knows a film or show by its number. */
const titled = (row: Row) =>
  row.titleId ? { title: catalogue.find(row.kind, row.titleId)?.title, ...row } : row;

/**
 * Gives the rows as one JSON array, a page at a time. With 2500 rows the pages hold 1000, 1000 and
 * 500, a fourth read finds none, and the bracket closes. The first piece starts with '[' and later
 * ones with ','; a table without rows gives '[]'.
 */
async function* jsonOf(store: Store, query: Sql) {
  let before = '[';
  for (let offset = 0; ; offset += ROWS_AT_ONCE) {
    // Lets other requests have their turn before the next read.
    await setImmediate();
    const rows = await store.all<Row>(sql`${query} LIMIT ${ROWS_AT_ONCE} OFFSET ${offset}`);
    if (rows.length === 0) break;
    yield `${before}\n${rows.map((row) => JSON.stringify(titled(row))).join(',\n')}`;
    before = ',';
  }
  yield before === '[' ? '[]\n' : '\n]\n';
}

async function* bytesOf(file: string) {
  // A missing file becomes an empty entry, as its name is already in the archive. Another error
  // goes on and ends the download.
  try {
    yield* createReadStream(file);
  } catch (error) {
    // Its post was deleted while the archive was on its way.
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
  }
}

async function filesOf({ store, dataDir }: House, userId: string): Promise<Entry[]> {
  const entry = (name: string, file: string): Entry => ({
    name,
    compress: false,
    content: () => bytesOf(file),
  });
  const uploads = await store.all<{ name: string; media: string }>(
    sql`SELECT name, media FROM file WHERE ownerId = ${userId} ORDER BY createdAt`,
  );
  // The demo's people never uploaded theirs.
  const shown = await store.all<{
    /**
     * UNION drops repeated addresses, so a picture used both as avatar and in a post is listed
     * once.
     */
    address: string | null;
  }>(sql`SELECT image AS address FROM user WHERE id = ${userId}
    UNION SELECT coverUrl FROM user WHERE id = ${userId}
    UNION SELECT atom FROM post, json_tree(details)
      WHERE authorId = ${userId} AND deletedAt IS NULL AND (key = 'imageUrl' OR path = '$.extraImageUrls')`);
  return [
    ...uploads.map(({ name, media }) =>
      entry(`${FOLDERS[media]}/${name}`, path.join(uploadsIn(dataDir), name)),
    ),
    ...shown.flatMap(({ address }) => {
      const file = fileAt(address);
      // Uploads are listed from the file table above, so only demo pictures are added here.
      return file?.isDemo ? entry(`photos/${file.name}`, path.join(DEMO_PICTURES, file.name)) : [];
    }),
  ];
}

/** Reads no faster than the asker takes it, so that an archive of any size costs little memory. */
function sendArchive(reply: FastifyReply, entries: Entry[]) {
  const zip = new ZipFile();
  const output = zip.outputStream as PassThrough;
  // The answer has already begun, so no error status can be sent; destroying the output breaks the
  // download off instead of ending it as if complete.
  const fail = (error: Error) => output.destroy(error);
  let reading: Readable | undefined;
  zip.on('error', fail);
  // When the asker goes away, the file being read is closed too.
  output.on('close', () => reading?.destroy());
  for (const { name, compress, content } of entries) {
    zip.addReadStreamLazy(name, { compress }, (give) => {
      reading = Readable.from(content(), { objectMode: false }).on('error', fail);
      give(null, reading);
    });
  }
  // Says that no more entries follow, so it has to come after the loop.
  zip.end();
  return reply.type('application/zip').header('cache-control', 'no-store').send(output);
}

export function exportRoutes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get('/api/export', async ({ viewer }, reply) => {
    const records = (await ownRows(store, viewer.id)).map(({ table, query }) => ({
      name: `data/${table}.json`,
      compress: true,
      // Runs the query when the entry's turn comes, so rows may have changed since the list was
      // made.
      content: () => jsonOf(store, query),
    }));
    const readme = { name: 'README.txt', compress: true, content: () => [README] };
    return sendArchive(reply, [readme, ...records, ...(await filesOf(house, viewer.id))]);
  });

  app.get('/api/export/photos', async ({ viewer }, reply) => {
    demand((await rightsOf(store, viewer)).bulkPhotos, 'This account cannot download all photos at once.');
    const files = await filesOf(house, viewer.id);
    return sendArchive(
      reply,
      files.filter(({ name }) => name.startsWith('photos/')),
    );
  });
}
