/*
 * Serves the sticker catalog, records which packs an account takes, and joins this with the
 * sticker ideas into one area of the server. The packs themselves are constants in `./packs`; the
 * database holds no more than the ids of those taken. The catalog puts the two together for each
 * request and works out the recent stickers from the member's own posts, so sending a sticker
 * needs no record here.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { SentStickerPack, StickerCatalog } from '@/media/stickers/stickerTypes';
import type { Area, House } from '../base/house';
import { notFound, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { demoIdeas, ideaPictures, ideaRoutes, ideaTable } from './ideas';
import { STICKER_PACKS, type StickerArt, stickerCalled, stickerPath } from './packs';

/** Sticker packs, and which of them an account has taken. Everybody begins with the first. */
const tables = `
  CREATE TABLE stickerPack (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    packId TEXT NOT NULL,
    PRIMARY KEY (userId, packId)
  ) WITHOUT ROWID;
`;

const RECENT = 12;

const takenPack = schemaOf<SentStickerPack>()(z.object({ packId: z.string() }));

/**
 * There is one picture for each sticker, so both addresses are the same.
 */
const shown = ({ id, label, labelAr }: StickerArt) => ({
  id,
  kind: 'pack',
  url: stickerPath(id),
  fallbackUrl: stickerPath(id),
  label,
  labelAr,
  locked: false,
});

function routes(app: FastifyInstance, house: House) {
  const { store } = house;
  ideaRoutes(app, house);

  app.get('/api/stickers/catalog', async (request): Promise<StickerCatalog> => {
    const { id } = request.viewer;
    const taken = await store.all<{ packId: string }>(
      sql`SELECT packId FROM stickerPack WHERE userId = ${id}`,
    );
    // The first pack counts as taken without a row. The set does no harm if it was stored as well.
    const added = new Set([STICKER_PACKS[0].id, ...taken.map(({ packId }) => packId)]);
    // Grouping by address lists a sticker once however often it was posted, placed by its latest
    // use.
    const used = await store.all<{ url: string }>(sql`SELECT details ->> 'imageUrl' AS url FROM post
      WHERE authorId = ${id} AND kind = 'sticker' AND deletedAt IS NULL
      GROUP BY url ORDER BY max(createdAt) DESC LIMIT ${RECENT}`);
    return {
      packs: STICKER_PACKS.map((pack) => ({
        id: pack.id,
        name: pack.name,
        nameAr: pack.nameAr,
        coverUrl: stickerPath(pack.stickers[0].id),
        added: added.has(pack.id),
        locked: false,
        stickers: pack.stickers.map(shown),
      })),
      recent: used.flatMap(({ url }) => {
        // Turns "/stickers/fox.webp" into "fox". A sticker that is in no pack any more is left
        // out, so fewer than twelve may come back.
        const sticker = stickerCalled(url.replace(/^.*\/|\.webp$/g, ''));
        return sticker ? [shown(sticker)] : [];
      }),
    };
  });

  app.post('/api/mobile/sticker-packs', async (request) => {
    const { id } = request.viewer;
    const { packId } = read(takenPack, request.body);
    // The table has no reference that would stop an unknown pack id, so it is checked here.
    if (!STICKER_PACKS.some((pack) => pack.id === packId))
      throw notFound('This sticker pack is no longer available.');
    // Taking a pack twice meets the primary key, is ignored and still answers ok.
    await store.run(sql`INSERT OR IGNORE INTO stickerPack (userId, packId) VALUES (${id}, ${packId})`);
    return { ok: true };
  });
}

export const stickers: Area = { tables: tables + ideaTable, routes, files: [ideaPictures], demo: demoIdeas };
