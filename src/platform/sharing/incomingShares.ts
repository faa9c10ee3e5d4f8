import { files } from '../storage/files';

export const SHARES_FOLDER = `${files.cache}incoming-shares/`;

/** The images that another app shared, staged under a handle, in their order. Nobody shares with a browser. */
export async function takeIncomingShare(handle: string): Promise<string[]> {
  return /^[0-9a-f-]{36}$/.test(handle) ? files.list(`${SHARES_FOLDER}${handle}/`).sort() : [];
}
