/*
 * Tells an app that already holds some feed rows what has changed about them. The request carries
 * ids with up to three marks each; one query reads those rows as they stand for this viewer, and
 * the marks are computed anew and compared place by place. Rows that the query does not find are
 * reported as gone, with the post that now heads their chain if it may stand in the feed.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { commentsMarkOf, type HeldChanges, type HeldRows, MOST_HELD, markOf } from '@/timeline/feed/heldRows';
import type { House } from '../base/house';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { anyOf, sql } from '../base/sql';
import { passesOn } from './access';
import { questionOf, standingIn } from './feed';
import { POST_COLUMNS, type PostRow } from './posts';
import { isCommentShown, isPartShown, isReactionShown, shownBody, toPosts } from './postView';

const held = schemaOf<HeldRows>()(
  z.object({
    rows: z
      .array(z.tuple([z.string().max(160), z.number(), z.number().optional(), z.number().optional()]))
      .max(MOST_HELD),
  }),
);

export function routes(app: FastifyInstance, house: House) {
  // Every refresh asks, perhaps for hundreds of rows. So only what is different is made into posts.
  app.post('/api/mobile/feed/held', async (request): Promise<HeldChanges> => {
    const { viewer, body } = request;
    const shown = new Map(read(held, body).rows.map(([id, ...row]) => [id, row]));
    const standing = standingIn(await questionOf(house.store, request), viewer);
    type Texts = Record<'passedOn' | 'latest', string | null>;
    type Row = PostRow & Texts & Record<'pictured' | 'answers' | 'comments', number>;
    const rows = await house.store.all<Row>(sql`SELECT ${POST_COLUMNS}, ${passesOn(viewer)} AS pictured,
        (SELECT body FROM post AS original WHERE original.id = post.rezembOf) AS passedOn,
        (SELECT count(*) FROM reaction WHERE ${isReactionShown(viewer)})
          + (SELECT count(*) FROM post AS part WHERE ${isPartShown(viewer)}) AS answers,
        (SELECT count(*) FROM comment WHERE ${isCommentShown(viewer)}) AS comments,
        (SELECT body FROM comment WHERE ${isCommentShown(viewer)} ORDER BY createdAt DESC LIMIT 1) AS latest
      FROM post WHERE post.id IN ${anyOf([...shown.keys()])} AND ${standing}`);
    const changed = rows.filter((row) => {
      const now = [
        markOf({ ...row, body: shownBody(row) }, row.passedOn),
        row.answers + row.comments,
        commentsMarkOf(row.comments, row.latest),
      ];
      // `now` must keep the order of the marks in the request, as they are compared by place. A
      // post whose picture may not be shown counts as changed whatever its marks say.
      return !row.pictured || shown.get(row.id)!.some((held, place) => held !== now[place]);
    });
    // Must follow the comparison, which still reads this map. With a, b and c held and a and c
    // found, `gone` becomes [b].
    for (const { id } of rows) shown.delete(id);
    const gone = [...shown.keys()];
    // Deleting the first post of a chain moves the chainId of the deleted row too, so that row
    // leads to its successor here.
    const heirs = await house.store.all<PostRow & { heirOf: string }>(
      sql`SELECT ${POST_COLUMNS}, lost.id AS heirOf FROM post AS lost JOIN post ON post.id = lost.chainId
        WHERE lost.id IN ${anyOf(gone)} AND lost.id != lost.chainId AND ${standing}`,
    );
    return {
      gone,
      changed: await toPosts(house, viewer, [...changed, ...heirs]),
      heirs: Object.fromEntries(heirs.map(({ id, heirOf }) => [id, heirOf])),
    };
  });
}
