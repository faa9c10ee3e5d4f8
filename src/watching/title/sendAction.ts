import { request } from '@/core/api';
import type { TitleAction } from './titleDocument';

/** Of two choices about the same thing the later one is to hold. Each viewing again is one of its own. */
function choiceIn(body: TitleAction): string | undefined {
  switch (body.action) {
    case 'rewatch':
      return undefined;
    case 'clearRating':
      return 'rating';
    case 'season':
      return `season ${body.season}`;
    case 'episode':
      return `episode ${body.episodeId}`;
    default:
      return body.action;
  }
}

/** `endpoint` is the title's path. */
export const sendTitleAction = (endpoint: string, body: TitleAction, headers?: Record<string, string>) =>
  request(endpoint, { method: 'POST', body, headers, again: true, chooses: choiceIn(body) });
