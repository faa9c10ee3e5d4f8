import { request } from '@/core/api';
import type { ComposeSelection } from '../draft/selection';
import type { SharedMedia, ShareResolution } from './shareTypes';

export function resolveShare(
  { url, text }: { url?: string; text?: string },
  signal: AbortSignal,
): Promise<ShareResolution> {
  const body = { url: url || undefined, text: text || undefined };
  return request('/api/mobile/share-resolve', { method: 'POST', body, signal });
}

export const songSelection = ({ id, title, subtitle, artworkUrl }: SharedMedia): ComposeSelection => ({
  targetType: 'track',
  trackId: id,
  title,
  artist: subtitle || undefined,
  posterPath: artworkUrl,
});
