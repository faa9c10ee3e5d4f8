/** Addresses of files in the browser begin with this; no view can load them as they are. */
export const KEPT_FILE = 'zemb-file:';

/** Begins the names under which the browser's tabs tell each other which files there are. */
export const MARK = 'zemb-file-index:';

/**
 * Files of the app, named by addresses that stay the same over restarts. Folders end in "/". Whatever writes a file
 * makes its folder, and leaves what was there before when it fails. Asking about files never throws.
 */
export interface FileStore {
  /** Stays until the app deletes it. */
  documents: string;
  /** May be emptied by the system. */
  cache: string;
  exists(uri: string): boolean;
  /** For what does not write through here. */
  makeFolder(folder: string): void;
  /** The addresses directly inside a folder; none when it is missing. */
  list(folder: string): string[];
  readText(uri: string): Promise<string>;
  readBytes(uri: string): Promise<Uint8Array>;
  /**
   * With copies of the files that the content names, each from its first address to its second. It is written after them,
   * and in a browser in one step with them: a page that is being closed may not get to another.
   */
  write(uri: string, content: string | Uint8Array, copies?: ReadonlyMap<string, string>): Promise<void>;
  /** Copies a file, or whatever a picker or recorder named, over an earlier one. */
  copy(from: string, to: string): Promise<void>;
  /** Moves a file of the app, over an earlier one in one step: that is never missing in between. */
  move(from: string, to: string): Promise<void>;
  download(url: string, to: string): Promise<void>;
  /** Removes a file, or a folder with all it holds; nothing happens when it is missing. */
  remove(uri: string): void;
  /** An address that pictures and players can load. Addresses that are no files come back unchanged. */
  shown(uri: string): Promise<string>;
}
