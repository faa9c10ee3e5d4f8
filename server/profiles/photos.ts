import { z } from 'zod';
import type { SettingsCommand } from '@/settings/accountSettings';
import { clock, HOUR } from '../base/clock';
import type { House } from '../base/house';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { named, sql } from '../base/sql';
import type { Viewer } from '../base/viewer';
import { type FileKind, keepFiles } from '../files/files';
import { postPhotos } from '../timeline/postFiles';
import { addPost } from '../timeline/posts';
import { profileSettingsOf } from './settings';

/** Portraits and covers are shown to strangers too, and travel unsigned in every list of people. */
const ownPhoto = (name: string): FileKind => ({
  name,
  media: ['photo'],
  lasts: (id) => sql`EXISTS (SELECT 1 FROM user WHERE user.id = ${id})`,
  seenBy: 'anybody',
});

const PHOTOS = {
  avatar: { files: ownPhoto('avatar'), column: 'image', postKind: 'avatar_changed' },
  cover: { files: ownPhoto('cover'), column: 'coverUrl', postKind: 'cover_changed' },
} as const;

export const profilePhotos = Object.values(PHOTOS).map(({ files }) => files);

const command = schemaOf<Extract<SettingsCommand, { url: string }>>()(
  z.object({
    action: z.enum(['avatar', 'cover']),
    // Without the pass that an upload's address may carry.
    url: z
      .string()
      .max(300)
      .startsWith('/')
      .transform((url) => url.split('?')[0]),
  }),
);

/** Whoever changes a photo again so soon is still choosing it, or had taken the wrong one. */
const CHOOSING = HOUR;

/**
 * Makes an upload the viewer's portrait or cover, and tells their friends unless they have asked not to. What these were
 * just told shows the new photo from then on, and nobody finds the one that it replaces.
 */
export function changePhoto({ store }: House, { id, birthDate }: Viewer, body: unknown): Promise<void> {
  const { action, url } = read(command, body);
  const { files, column, postKind } = PHOTOS[action];
  return store.transaction(async () => {
    await keepFiles(store, files, { id, ownerId: id }, [url]);
    const isNew = await store.run(
      sql`UPDATE user SET ${named(column)} = ${url} WHERE id = ${id} AND ${named(column)} IS NOT ${url}`,
    );
    if (!isNew) return;
    const since = new Date(clock.now() - CHOOSING);
    const told = await store.get<{ id: string }>(
      sql`SELECT id FROM post WHERE authorId = ${id} AND kind = ${postKind} AND createdAt > ${since}
        AND deletedAt IS NULL ORDER BY createdAt DESC`,
    );
    if (told) {
      await store.run(
        sql`UPDATE post SET details = json_set(details, '$.imageUrl', ${url}) WHERE id = ${told.id}`,
      );
      await keepFiles(store, postPhotos, { id: told.id, ownerId: id }, [url]);
    } else if (birthDate && (await profileSettingsOf(store, id)).sharePhotoChanges) {
      await addPost(store, { authorId: id, kind: postKind, details: { imageUrl: url } });
    }
  });
}
