/*
 * Keeps files as entries of one Map from uri to text, so a folder exists only as the beginning of
 * some uri. Whatever reads, copies or moves goes through `content`, which throws for a missing
 * file. The Map is handed out as `held`, so a test can seed and inspect files directly.
 */
import type { FileStore } from '@/platform/storage/fileStore';

/** Files for unit tests, held in memory. */
export function fakeFiles() {
  const held = new Map<string, string>();
  const content = (uri: string) => {
    const text = held.get(uri);
    if (text === undefined) throw new Error(`There is no file at ${uri}`);
    return text;
  };
  const files: FileStore = {
    documents: 'file:/documents/',
    cache: 'file:/cache/',
    exists: (uri) => held.has(uri),
    makeFolder: () => {},
    list(folder) {
      const inside = [...held.keys()].filter((uri) => uri.startsWith(folder));
      // Cuts each uri after its first step below `folder`, which must end in a slash: `a/1` and
      // `a/2` both become `a/`, and the Set keeps one.
      return [...new Set(inside.map((uri) => folder + /^[^/]*\/?/.exec(uri.slice(folder.length))![0]))];
    },
    readText: async (uri) => content(uri),
    // Undoes `write`, which keeps each byte as one character with that code.
    readBytes: async (uri) => Uint8Array.from(content(uri), (letter) => letter.charCodeAt(0)),
    async write(uri, written, copies = new Map()) {
      // Copies come first, so a missing source throws before `uri` is written.
      for (const [from, to] of copies) held.set(to, content(from));
      held.set(uri, typeof written === 'string' ? written : String.fromCharCode(...written));
    },
    copy: async (from, to) => void held.set(to, content(from)),
    async move(from, to) {
      held.set(to, content(from));
      held.delete(from);
    },
    download: async (url, to) => void held.set(to, url),
    remove(uri) {
      for (const each of [...held.keys()]) {
        // Only a uri that ends in a slash takes along what lies under it.
        if (each === uri || (uri.endsWith('/') && each.startsWith(uri))) held.delete(each);
      }
    },
    shown: async (uri) => uri,
  };
  const scratch = {
    async scratchFile(bytes: Uint8Array): Promise<string> {
      const uri = `${files.cache}scratch/${Math.random()}`;
      await files.write(uri, bytes);
      return uri;
    },
    dropScratchFile: files.remove,
  };
  return { files, held, scratch };
}
