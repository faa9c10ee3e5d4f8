/** Whether the reader sleeps or plays, which is changed in the create menu. */
export const SLEEP = '/api/mobile/sleep';
export const PLAYING = '/api/mobile/playing';

export interface SleepStatus {
  asleep: boolean;
}

export interface SentSleep extends SleepStatus {
  /** The phone's own, which tells day from night: its owner may have flown away from the town that is known. */
  timeZone: string;
}

export interface PlayingStatus {
  playing: boolean;
}

/** The post whose game is over; without one, all games are. */
export interface SentPlayingEnd {
  postId?: string;
}
