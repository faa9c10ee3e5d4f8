import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { type HeldChanges, type HeldRows, MOST_HELD, markOf } from '@/timeline/feed/heldRows';
import type { House } from '../base/house';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { anyOf, sql } from '../base/sql';
import { questionOf, standingIn } from './feed';
import { POST_COLUMNS, type PostRow } from './posts';
import { toPosts } from './postView';

const held = schemaOf<HeldRows>()(
  z.object({ rows: z.array(z.tuple([z.string().max(160), z.number()])).max(MOST_HELD) }),
);

export function routes(app: FastifyInstance, house: House) {
  // Every refresh asks, perhaps for hundreds of rows. So only what is different is made into posts.
  app.post('/api/mobile/feed/held', async (request): Promise<HeldChanges> => {
    const { viewer, body } = request;
    const marks = new Map(read(held, body).rows);
    const standing = standingIn(await questionOf(house.store, request), viewer);
    const rows = await house.store.all<PostRow & { passedOn: string | null }>(sql`SELECT ${POST_COLUMNS},
        (SELECT body FROM post AS original WHERE original.id = post.rezembOf) AS passedOn
      FROM post WHERE post.id IN ${anyOf([...marks.keys()])} AND ${standing}`);
    const changed = rows.filter((row) => markOf(row, row.passedOn) !== marks.get(row.id));
    for (const { id } of rows) marks.delete(id);
    return { gone: [...marks.keys()], changed: await toPosts(house, viewer, changed) };
  });
}
