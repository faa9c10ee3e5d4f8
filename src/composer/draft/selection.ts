export interface BookRecord {
  title: string;
  authors?: string;
  coverUrl?: string;
  year?: number;
  pages?: number;
}

/** The song, title, game or book that a post is about. */
export interface ComposeSelection {
  targetType: 'movie' | 'show' | 'game' | 'track' | 'book';
  /** Of a title or game; goes back to the server as it came. */
  targetId?: string | number;
  trackId?: string;
  title: string;
  /** A song's artist, or a book's authors. */
  artist?: string;
  year?: string;
  /** A path of the film database, or a full address. */
  posterPath?: string | null;
  bookId?: string;
  book?: BookRecord;
}
