/*
 * Serves the small requests of the settings pages: fixed links, the emptying of a browser's cache,
 * one end note shared by everybody, the friendships that others have ended, and the girls-only
 * filter. The two writes that need a right ask `demand` before they parse the body, so somebody
 * without the right gets a 403 whatever they sent. The end note has its own table here, while the
 * filter is stored as a feature switch and read back through `featuresOf`.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import {
  END_NOTE_LIMITS,
  END_NOTES_PATH,
  type EndNoteSettings,
  type FriendshipRemoval,
  type GirlsOnlyAccess,
  SETTINGS_PATH,
  type SentGirlsOnlyAccess,
} from '@/settings/accountSettings';
import type { AppLink } from '@/settings/home/appLinks';
import type { EndNote } from '@/timeline/endNote/endPull';
import type { House } from '../base/house';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { hasBlocked } from '../people/blocks';
import { shownName } from '../people/names';
import { demand } from './rights';
import { featuresOf, switchFeature } from './settings';

/** The small answers that the settings' pages ask for beside the account's own. */
export const tables = `
  CREATE TABLE settingsEndNote (id INTEGER PRIMARY KEY CHECK (id = 1), main TEXT NOT NULL, sub TEXT NOT NULL);
`;

const LINKS: AppLink[] = [
  { id: 'support', url: '/support', title: 'Support', titleAr: 'الدعم', symbol: 'lifepreserver' },
  { id: 'roadmap', url: '/settings/roadmap', title: 'Roadmap', titleAr: 'خارطة الطريق', symbol: 'megaphone' },
  { id: 'status', url: '/status', title: 'Status', titleAr: 'حالة الخدمة' },
];

/**
 * Newest first, so once somebody has more than a hundred it is the oldest that drop out of the
 * answer.
 */
const SHOWN_REMOVALS = 100;

/**
 * Trimming comes before measuring: a line of blanks counts as empty and is refused, and blanks at
 * the ends do not use up the limit.
 */
const line = (most: number) =>
  z.string().trim().min(1, 'Write both lines.').max(most, 'This line is too long.');
const endNote = schemaOf<EndNote>()(
  z.object({ main: line(END_NOTE_LIMITS.main), sub: line(END_NOTE_LIMITS.sub) }),
);

const access = schemaOf<SentGirlsOnlyAccess>()(z.object({ enabled: z.boolean() }));

export function routes(app: FastifyInstance, { store }: House) {
  app.get('/api/app-links', async () => ({ links: LINKS }));

  // A page has no other way to empty its browser's cache.
  app.post('/api/clear-cache', (_request, reply) =>
    reply.header('clear-site-data', '"cache"').send({ ok: true }),
  );

  app.get(
    END_NOTES_PATH,
    async ({ viewer }): Promise<EndNoteSettings> => ({
      canEditSettings: viewer.isAdmin,
      settings: await store.get(sql`SELECT main, sub FROM settingsEndNote`),
    }),
  );

  app.post(END_NOTES_PATH, async ({ viewer, body }) => {
    demand(viewer.isAdmin, 'Only the Zemb team can publish this note.');
    const note = read(endNote, body);
    // The table's check admits no id but 1, so publishing again replaces the former note, and the
    // read above needs no WHERE.
    await store.run(
      sql`INSERT OR REPLACE INTO settingsEndNote (id, main, sub) VALUES (1, ${note.main}, ${note.sub})`,
    );
    return note;
  });

  // Nobody is told of a block, not in this way either.
  app.get(`${SETTINGS_PATH}/friendship-history`, async ({ viewer }) => ({
    removals: await store.all<FriendshipRemoval>(
      sql`SELECT endedById || endedAt AS id, ${shownName} AS name, endedAt AS at
        FROM pastFriendship JOIN user ON user.id = endedById
        WHERE friendId = ${viewer.id} AND NOT ${hasBlocked(sql`pastFriendship.endedById`, viewer.id)}
        ORDER BY endedAt DESC LIMIT ${SHOWN_REMOVALS}`,
    ),
  }));

  // The access is the timeline's filter for what women share among themselves.
  app.get(`${SETTINGS_PATH}/girls-only-access`, async ({ viewer }): Promise<GirlsOnlyAccess> => {
    const eligible = viewer.gender === 'female';
    // Gender is asked before the switch, so a switch set for everybody opens the filter to nobody
    // else. A woman without a switch reads true, the default in `featuresOf`.
    return { eligible, enabled: eligible && (await featuresOf(store, viewer)).girls_only_search };
  });

  app.post(`${SETTINGS_PATH}/girls-only-access`, async ({ viewer, body }) => {
    demand(viewer.gender === 'female', 'This is not available on your account.');
    const { enabled } = read(access, body);
    // Stored under the viewer's own id, which outranks a switch for everybody.
    await switchFeature(store, 'girls_only_search', enabled, viewer.id);
    return { enabled };
  });
}
