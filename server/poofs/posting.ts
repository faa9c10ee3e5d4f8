/*
 * Takes in new Poofs and discards those whose sender has given up on them. An upload is stored
 * first, then its fields are read and `post` checks audience, number and recipients before
 * anything is written. `once` ties this to the key of the attempt and can hand over the result of
 * an earlier one, whose Poof is then updated instead of added again. A photo that ends up unused
 * is deleted at once.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { english } from '@/design/sentence';
import {
  BOOF_AUDIENCES,
  BOOF_VIEW_SECONDS,
  BOOFS,
  type BoofFields,
  DEFAULT_BOOF_VIEW_SECONDS,
  LONGEST_CAPTION,
  MOST_RECIPIENTS,
  UPLOAD_LIMIT,
} from '@/poofs/boof';
import type { House } from '../base/house';
import { attemptOf, giveUp, keyIn, once } from '../base/once';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { fileAt } from '../files/files';
import { receiveFile } from '../files/receive';
import { ownArtwork } from '../outside/artwork';
import { checkAudience, checkCircle, friendsAmong } from '../timeline/audiences';
import { addBoof, isActive, MOST_ACTIVE, removeBoofs } from './boofs';

/**
 * Form fields come as text, so the list of recipients is JSON. Text that can't be parsed, such as
 * `{`, is passed on as it is, for the schema to refuse as no array.
 */
function fromJson(text: unknown): unknown {
  try {
    return JSON.parse(String(text));
  } catch {
    return text;
  }
}

const name = z.string().trim().max(300).optional();
const form = schemaOf<BoofFields>()(
  z.object({
    audience: z.enum(BOOF_AUDIENCES),
    caption: z.string().trim().max(LONGEST_CAPTION).optional(),
    viewSeconds: z.coerce.number().pipe(z.literal(BOOF_VIEW_SECONDS)).default(DEFAULT_BOOF_VIEW_SECONDS),
    audioTitle: name,
    audioTrackId: name,
    audioArtist: name,
    audioArtwork: z.string().max(2000).optional(),
    // The picture itself tells its size.
    width: z.string().optional(),
    height: z.string().optional(),
    recipientIds: z.preprocess(fromJson, z.array(z.string().max(100)).max(MOST_RECIPIENTS)).default([]),
  }),
);

interface Posted {
  ok: true;
  boofId: string;
}

async function post(
  store: Store,
  viewer: Viewer,
  photo: string,
  given: z.output<typeof form>,
  earlier?: Posted,
): Promise<Posted> {
  const { audience, caption, viewSeconds, audioTitle } = given;
  await checkAudience(store, viewer, audience);
  const active = await store.all<{ id: string }>(
    sql`SELECT id FROM boof WHERE authorId = ${viewer.id} AND ${isActive()}`,
  );
  // A repeat updates its own Poof and needs no further place: with 8 active it still passes, while
  // a new one is refused. If the earlier Poof is no longer active, this is undefined and `addBoof`
  // makes a new id.
  const held = active.find(({ id }) => id === earlier?.boofId);
  if (!held && active.length >= MOST_ACTIVE) {
    throw new Refusal(
      429,
      english('You can have {count} Poofs a day. Delete one, or wait until one vanishes: this one is kept.', {
        count: MOST_ACTIVE,
      }),
    );
  }
  if (audience === 'inner_circle' && !held) await checkCircle(store, viewer.id);
  const isPicked = audience === 'lock';
  // Picks who aren't friends are dropped without a word; the Poof is refused only if nobody is
  // left.
  const recipientIds = isPicked ? await friendsAmong(store, viewer.id, given.recipientIds) : [];
  if (isPicked && recipientIds.length === 0)
    throw new Refusal(422, 'Pick at least one friend for this Poof.');
  const audio = audioTitle
    ? {
        title: audioTitle,
        trackId: given.audioTrackId ?? null,
        artist: given.audioArtist ?? null,
        artworkUrl: ownArtwork(given.audioArtwork) ?? null,
      }
    : undefined;
  const boof = { authorId: viewer.id, audience, photo, caption, viewSeconds, audio, recipientIds };
  return { ok: true, boofId: await addBoof(store, boof, held?.id) };
}

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.post(BOOFS, async (request) => {
    const { url, fields } = await receiveFile(request, house, 'photo', UPLOAD_LIMIT);
    try {
      const given = read(form, fields);
      return await once<Posted>(store, attemptOf(request, 'boof', [given, url]), (earlier) =>
        post(store, request.viewer, url, given, earlier),
      );
    } finally {
      // Other unused uploads wait a week for their post; a photo that was meant to vanish must not.
      await store.run(sql`DELETE FROM file WHERE name = ${fileAt(url)?.name}
        AND NOT EXISTS (SELECT 1 FROM fileUse WHERE fileUse.name = file.name)`);
    }
  });

  /** For a Poof that was discarded after a lost answer: it does not come any more, or goes. */
  app.post(`${BOOFS}/discard`, ({ viewer, body }) =>
    store.transaction(async () => {
      // The action must be the one that the upload uses, or the key wouldn't match. Where no
      // upload has come yet there is nothing to remove, but the key is given up, and a later
      // upload with it is refused.
      const earlier = await giveUp<Posted>(store, { userId: viewer.id, action: 'boof', key: keyIn(body) });
      if (earlier) await removeBoofs(house, sql`boof.id = ${earlier.boofId}`);
      return { ok: true };
    }),
  );
}
