import { files } from '../storage/files';

export const SHARES_FOLDER = `${files.cache}incoming-shares/`;

/** By their handles, those whose images are still on their way: a cloud may take a minute to hand them over. */
const coming = new Map<string, Promise<void>>();

export function expectShare(handle: string, images: Promise<void>): void {
  coming.set(handle, images);
  void images.finally(() => coming.delete(handle));
}

/** The images that another app shared, staged under a handle, in their order. Nobody shares with a browser. */
export async function takeIncomingShare(handle: string): Promise<string[]> {
  await coming.get(handle);
  return /^[0-9a-f-]{36}$/.test(handle) ? files.list(`${SHARES_FOLDER}${handle}/`).sort() : [];
}
