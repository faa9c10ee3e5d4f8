import { files } from '@/platform/storage/files';
import { recordsIn, writeRecord } from '@/platform/storage/records';
import { dropScratchFile, scratchFile } from '@/platform/storage/scratch';
import { askDuring } from '@/platform/system/reloadQuestion';
import { fromUtf8, utf8 } from '../bytes';
import { accountFolder } from '../data/offlineCache';
import { isRecord } from '../isRecord';
import { readdressed } from './deliver';
import type { Outgoing } from './record';

/** Keeps records and their files from lying readable on the device. */
export interface Seal {
  seal(userId: string, content: Uint8Array): Promise<Uint8Array>;
  open(userId: string, sealed: Uint8Array): Promise<Uint8Array>;
}

/** A record as it lies in its file. */
export interface Kept<Draft = unknown> extends Outgoing<Draft> {
  /** The order in which records go out. */
  createdAt: number;
  /** Other content went out under its key before, so that a key which has arrived tells nothing of this. */
  isCorrected?: boolean;
  failure?: Failure;
  /** The number of its last try. */
  tried?: number;
}

export interface Failure {
  message: string;
  /** The server will say no again. */
  isFinal: boolean;
}

const safe = (key: string) => key.replace(/[^\w-]/g, '_');
const endingOf = (uri: string) => /\.\w{1,5}$/.exec(uri)?.[0] ?? '';

/** What has not reached the server yet: the name of its kind, once for each. */
export const keptKinds = (userId: string): string[] =>
  files.list(accountFolder(userId, 'outgoing')).flatMap((folder) =>
    files
      .list(folder)
      .filter((file) => file.endsWith('.json'))
      .map(() => folder.split('/').at(-2)!),
  );

const shelfOf = (userId: string, name: string) => accountFolder(userId, 'outgoing', name);

/** Whether anything of a kind may lie here, without the code that knows it. */
export const hasKept = (userId: string, name: string): boolean =>
  files.list(shelfOf(userId, name)).length > 0;

/** Records of one kind on the device, with copies of their files: a picker's own do not last. */
export function createShelf<Draft>(name: string, sealing?: Seal) {
  const folderOf = (userId: string) => shelfOf(userId, name);
  const fileOf = (userId: string, key: string) => `${folderOf(userId)}${safe(key)}.json`;
  const mediaOf = (userId: string, key: string) => `${folderOf(userId)}${safe(key)}/`;

  /**
   * Sealed copies of chosen files, made before they are sent: all that is left then is to write them down. A browser
   * also loses a large file that was made only just before its page ends.
   */
  const sealedAhead = new Map<string, Promise<string>>();

  async function write(
    userId: string,
    record: Kept<Draft>,
    copies?: ReadonlyMap<string, string>,
  ): Promise<void> {
    const text = JSON.stringify(record);
    const content = sealing ? await sealing.seal(userId, utf8(text)) : text;
    await writeRecord(fileOf(userId, record.key), content, copies);
  }

  const sealed = async (userId: string, uri: string) =>
    scratchFile(await sealing!.seal(userId, await files.readBytes(uri)), 'application/octet-stream');

  function sealAhead(userId: string, uri: string): void {
    const making = sealed(userId, uri);
    sealedAhead.set(uri, making);
    making.catch(() => sealedAhead.delete(uri));
  }

  /** Answers the record with the addresses of its own copies. */
  async function keep(userId: string, record: Kept<Draft>): Promise<Kept<Draft>> {
    const folder = mediaOf(userId, record.key);
    const given = [...(record.media ?? []), ...(record.file ? [record.file] : [])].map(({ uri }) => uri);
    const copies = new Map<string, string>();
    const sources = new Map<string, string>();
    for (const uri of given) {
      if (uri.startsWith(folder)) continue;
      const to = `${folder}${Math.random().toString(36).slice(2)}${endingOf(uri)}`;
      copies.set(uri, to);
      sources.set(sealing ? await (sealedAhead.get(uri) ?? sealed(userId, uri)) : uri, to);
    }
    const kept = readdressed(record, copies);
    try {
      await write(userId, kept, sources);
    } finally {
      if (sealing) [...sources.keys()].forEach(dropScratchFile);
      for (const uri of given) sealedAhead.delete(uri);
    }
    const needed = given.map((uri) => copies.get(uri) ?? uri);
    for (const file of files.list(folder)) if (!needed.includes(file)) files.remove(file);
    return kept;
  }

  async function readOne(userId: string, file: string): Promise<Kept<Draft>[]> {
    try {
      const text = sealing
        ? fromUtf8(await sealing.open(userId, await files.readBytes(file)))
        : await files.readText(file);
      const record: Kept<Draft> = JSON.parse(text);
      return isRecord(record.body) && fileOf(userId, record.key) === file ? [record] : [];
    } catch {
      // The file stays: it may open later.
      return [];
    }
  }

  return {
    folderOf,
    // A slow device seals several photos for a second or more.
    keep: (userId: string, record: Kept<Draft>) =>
      sealing ? askDuring(keep(userId, record)) : keep(userId, record),
    sealAhead,
    write: (userId: string, record: Kept<Draft>) => write(userId, record),
    has: (userId: string, key: string) => files.exists(fileOf(userId, key)),
    /** Oldest first. */
    async read(userId: string): Promise<Kept<Draft>[]> {
      const found = await recordsIn(folderOf(userId));
      const records = await Promise.all(found.map((file) => readOne(userId, file)));
      return records.flat().sort((one, other) => one.createdAt - other.createdAt);
    },
    remove(userId: string, key: string): void {
      files.remove(fileOf(userId, key));
      files.remove(mediaOf(userId, key));
    },
    /** The bytes of a record's file, opened. One that could not be kept still lies where it was picked. */
    async bytesOf(userId: string, uri: string): Promise<Uint8Array> {
      const content = await files.readBytes(uri);
      return sealing && uri.startsWith(folderOf(userId)) ? sealing.open(userId, content) : content;
    },
  };
}
