import { ZembNative } from '../zembNative';
import type { FileStore } from './fileStore';
import { files } from './files';

/** Since the app was started. */
const beingWritten = new Set<string>();

/** Writes the whole of a record beside the old one, then puts it in its place. The rest is as for `files.write`. */
export async function writeRecord(...[file, ...content]: Parameters<FileStore['write']>): Promise<void> {
  const temporary = `${file.replace(/\.json$/, '')}.${Math.random().toString(36).slice(2)}.tmp`;
  beingWritten.add(temporary);
  try {
    await files.write(temporary, ...content);
    await ZembNative.commitQueuedPost(temporary, file);
  } finally {
    files.remove(temporary);
    beingWritten.delete(temporary);
  }
}

/** The records of a folder. Those that an earlier start has written, and not put in their places, are among them. */
export async function recordsIn(folder: string): Promise<string[]> {
  for (const file of files.list(folder)) {
    if (!file.endsWith('.tmp') || beingWritten.has(file)) continue;
    await ZembNative.commitQueuedPost(file, file.replace(/\.\w+\.tmp$/, '.json')).catch(() => {});
  }
  return files.list(folder).filter((file) => file.endsWith('.json'));
}
