/*
 * Checks what a viewer picks as their taste against the catalogue, then hands it to changeProfile.
 * Genres come as two optional lists, a favorite as one title of either kind.
 */
import { z } from 'zod';
import { notFound } from '../base/refusal';
import { changeProfile } from '../profiles/settings';
import { catalogue } from '../titles/catalogue';
import { command } from './command';

export const genres = () => catalogue.genres();

/**
 * The limit counts before duplicates go: [3, 3, 5] is stored as [3, 5], but 101 ids are refused
 * even if they repeat.
 */
const genreIds = z
  .array(z.number().refine((id) => genres().some((genre) => genre.id === id), 'There is no such genre.'))
  .max(100)
  .transform((ids) => [...new Set(ids)]);

export const chooseGenres = command<'genres'>()(
  z.object({ movie: genreIds.optional(), tv: genreIds.optional() }),
  ({ store, viewer }, { movie, tv }) =>
    changeProfile(store, viewer.id, { preferredMovieGenreIds: movie, preferredTvGenreIds: tv }),
);

export const chooseFavorite = command<'favorite'>()(
  z.object({ kind: z.enum(['show', 'movie']), id: z.union([z.string(), z.number()]).nullable() }),
  ({ store, viewer }, { kind, id }) => {
    // Null clears the favorite and passes the next check, which stops only undefined, a title not
    // found.
    const found = id === null ? null : catalogue.find(kind, String(id));
    if (found === undefined) throw notFound('We could not find this title.');
    const favorite = found && { id: found.id, title: found.title };
    return changeProfile(
      store,
      viewer.id,
      kind === 'show' ? { favoriteShow: favorite } : { favoriteMovie: favorite },
    );
  },
);
