const ARTWORK = /^\/(uploads\/demo\/|t\/p\/|books\/content\?)/;

/**
 * The path of a cover that the app names, if it is one of the catalogue's. Any other host would learn who looks at
 * the post; and ours has no one name, for phones and browsers reach us under different ones.
 */
export function ownArtwork(address: string | undefined): string | undefined {
  const base = 'http://localhost';
  if (!address || !URL.canParse(address, base)) return undefined;
  const { pathname, search } = new URL(address, base);
  return ARTWORK.test(pathname + search) ? pathname + search : undefined;
}

export const artworkPath = (kind: 'songs' | 'books', id: string) => `/uploads/demo/${kind}/${id}.webp`;
