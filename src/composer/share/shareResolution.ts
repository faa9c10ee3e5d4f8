/*
 * Asks the server what a shared link or text is, and turns the media of a song into the selection
 * that a listening post carries.
 */
import { request } from '@/core/api';
import type { ComposeSelection } from '../draft/selection';
import type { SharedLink, SharedMedia, ShareResolution } from './shareTypes';

export function resolveShare({ url, text }: SharedLink, signal: AbortSignal): Promise<ShareResolution> {
  // An empty string counts as not given.
  const body: SharedLink = { url: url || undefined, text: text || undefined };
  return request('/api/mobile/share-resolve', { method: 'POST', body, signal });
}

export const songSelection = ({ id, title, subtitle, artworkUrl }: SharedMedia): ComposeSelection => ({
  targetType: 'track',
  trackId: id,
  title,
  artist: subtitle || undefined,
  posterPath: artworkUrl,
});
