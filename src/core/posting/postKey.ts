/** The key by which the server knows a post that is sent again. Make one for each post, never for each try. */
export function postKey(prefix: 'android-' | 'android-rezemb-' | 'android-share-'): string {
  return `${prefix}${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
}
