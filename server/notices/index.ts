/*
 * Answers the app's question about updates, at present with no banners, serves the written content
 * in the reader's language and takes in error reports. Content needs a viewer, whose settings
 * decide the language, while the other two routes are open to anybody.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { SentErrorReport } from '@/core/notices/errorReport';
import type { PlatformNotices } from '@/core/notices/platformNotices';
import type { ContentFeed } from '@/support/content';
import { countTry } from '../account/tries';
import { networkOf, PUBLIC } from '../base/gate';
import type { Area, House } from '../base/house';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { readsArabic } from '../settings/settings';
import { contentOf } from './content';

const report = schemaOf<SentErrorReport>()(
  z.object({
    platform: z.string().max(20),
    appVersion: z.string().max(60),
    name: z.string().max(40),
    level: z.enum(['fatal', 'unhandled']),
    message: z.string().max(200),
    stack: z.string().max(8000),
  }),
);

function routes(app: FastifyInstance, house: House) {
  app.get('/api/app-update', PUBLIC, async (): Promise<PlatformNotices> => ({ targetedBanners: [] }));

  app.get('/api/mobile/content', async ({ viewer, query }): Promise<ContentFeed> => {
    // The section is used as a key into the content, so it has to be one of the two names before
    // contentOf sees it.
    const { section } = read(z.object({ section: z.enum(['announcements', 'roadmap']) }), query);
    return { entries: contentOf(section, await readsArabic(house.store, viewer)) };
  });

  // Anybody may write here, so the door is narrow: small reports, a few a minute, on the console only.
  app.post('/api/telemetry/errors', { ...PUBLIC, bodyLimit: 16_000 }, async (request) => {
    // There may be no viewer here, so tries are counted by network. Counting comes before reading,
    // so a malformed report uses up a try as well.
    countTry(house, networkOf(request.ip), 'errorReport');
    // The schema also demands platform and message, but neither is taken on into the console line.
    const { appVersion, level, name, stack } = read(report, request.body);
    // As JSON, so that nobody writes lines of their own into the console.
    console.warn('Error in the app', JSON.stringify({ appVersion, level, name, stack }));
    return { ok: true };
  });
}

export const notices: Area = { routes };
