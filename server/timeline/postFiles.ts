import type { PostAudience } from '@/timeline/post';
import { anyOf, type Sql, sql } from '../base/sql';
import type { FileKind } from '../files/files';
import { forAllPassedOn, passesOn, visibleTo } from './access';

/** Photos for any narrower audience are handed out by their post's own route, which marks the reader. */
export const WIDE_AUDIENCES: PostAudience[] = ['everyone', 'friends', 'men_only_public', 'girls_only_public'];

const postWhere = (id: Sql, condition: Sql) =>
  sql`EXISTS (SELECT 1 FROM post WHERE post.id = ${id} AND ${condition})`;
const lasts = (id: Sql) => postWhere(id, sql`post.deletedAt IS NULL`);

export const postPhotos: FileKind = {
  name: 'postPhoto',
  media: ['photo'],
  // A picture of somebody else's post goes with that, and with what that had passed on.
  lasts: (id) =>
    postWhere(
      id,
      sql`post.deletedAt IS NULL AND ${forAllPassedOn((_passing, original) => sql`${original}.deletedAt IS NULL`)}`,
    ),
  seenBy: (viewer, id) =>
    postWhere(
      id,
      sql`post.audience IN ${anyOf(WIDE_AUDIENCES)} AND ${visibleTo(viewer)} AND ${passesOn(viewer)}`,
    ),
};

export const postRecordings: FileKind = {
  name: 'postRecording',
  media: ['video', 'sound'],
  lasts,
  seenBy: (viewer, id) => postWhere(id, visibleTo(viewer)),
};
