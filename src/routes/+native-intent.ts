import { isShareLink, stageShare } from '@/platform/sharing/stageShare';

/** Sees every link that opens the phone's app; a share from another app goes on to the share route. */
export async function redirectSystemPath({ path }: { path: string }): Promise<string> {
  if (!isShareLink(path)) return path;
  const params = await stageShare().catch(() => ({}));
  const query = Object.entries(params).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
  return `/share?${query.join('&')}`;
}
