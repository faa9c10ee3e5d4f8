import { files } from '../storage/files';
import { onReturn } from './appState';

/** There while the reader is on a page of the system's behind which it may end the app. */
const NOTE = `${files.cache}place-left.txt`;

/** Has the next start open this address, unless the app is still there when its reader comes back. */
export async function leaveFrom(address: string): Promise<void> {
  const stop = onReturn(() => {
    stop();
    files.remove(NOTE);
  });
  // Without room for it, the app opens at its start.
  await files.write(NOTE, address).catch(() => {});
}

/** For the start of the app. Tells it once. */
export async function placeLeft(): Promise<string | undefined> {
  if (!files.exists(NOTE)) return undefined;
  const address = await files.readText(NOTE);
  files.remove(NOTE);
  return address;
}
