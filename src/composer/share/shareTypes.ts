/** The music services that a song can come from, by the server's keys. */
export const PROVIDER_LABELS = {
  spotify: 'Spotify',
  apple_music: 'Apple Music',
  youtube_music: 'YouTube Music',
  soundcloud: 'SoundCloud',
  anghami: 'Anghami',
  deezer: 'Deezer',
  tidal: 'Tidal',
  amazon_music: 'Amazon Music',
  shazam: 'Shazam',
  songlink: 'song.link',
};

export type MusicProvider = keyof typeof PROVIDER_LABELS;

export interface SharedMedia {
  /** Of a song, its track id. */
  id: string;
  title: string;
  /** A song's artist. */
  subtitle?: string;
  artworkUrl?: string;
  provider?: MusicProvider;
  sourceUrl: string;
}

/** Something from another app. */
export interface SharedLink {
  url?: string;
  text?: string;
}

/** What the server makes of a shared link or text. */
export interface ShareResolution {
  kind: 'book' | 'listening' | 'watching' | (string & {});
  bookId?: string;
  caption?: string;
  /** A link that is to stay with the caption. */
  url?: string;
  media?: SharedMedia;
}
