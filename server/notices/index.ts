import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { PlatformNotices } from '@/core/notices/platformNotices';
import type { ContentFeed } from '@/support/content';
import { clock } from '../base/clock';
import { PUBLIC } from '../base/gate';
import type { Area, House } from '../base/house';
import { Refusal, read } from '../base/refusal';
import { localeOf } from '../settings/settings';
import { contentOf } from './content';

const report = z.object({
  platform: z.string().max(20),
  appVersion: z.string().max(60),
  name: z.string().max(40),
  level: z.enum(['fatal', 'unhandled']),
  message: z.string().max(200),
  stack: z.string().max(8000),
});

const REPORTS_PER_MINUTE = 30;

function routes(app: FastifyInstance, { store }: House) {
  app.get('/api/app-update', PUBLIC, async (): Promise<PlatformNotices> => ({ targetedBanners: [] }));

  app.get('/api/mobile/content', async ({ viewer, query }): Promise<ContentFeed> => {
    const { section } = read(z.object({ section: z.enum(['announcements', 'roadmap']) }), query);
    return { entries: contentOf(section, (await localeOf(store, viewer)).startsWith('ar')) };
  });

  // Anybody may write here, so the door is narrow: small reports, a few a minute, on the console only.
  let minute = 0;
  let heard = 0;
  app.post('/api/telemetry/errors', { ...PUBLIC, bodyLimit: 16_000 }, async (request) => {
    const now = Math.floor(clock.now() / 60_000);
    if (now !== minute) [minute, heard] = [now, 0];
    if (++heard > REPORTS_PER_MINUTE) throw new Refusal(429, 'Too many reports. Please wait a moment.');
    const { appVersion, level, name, stack } = read(report, request.body);
    // As JSON, so that nobody writes lines of their own into the console.
    console.warn('Error in the app', JSON.stringify({ appVersion, level, name, stack }));
    return { ok: true };
  });
}

export const notices: Area = { routes };
