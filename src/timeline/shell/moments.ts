/** Whether the reader sleeps or plays, which is changed in the create menu. */
export const SLEEP = '/api/mobile/sleep';
export const PLAYING = '/api/mobile/playing';

export interface SleepStatus {
  asleep: boolean;
}

export interface SentSleep extends SleepStatus {
  /** The phone's own, which tells day from night where no town does. */
  timeZone: string;
}

export interface PlayingStatus {
  playing: boolean;
}

/** What is played no more: without a post, all of it. */
export interface SentPlayingEnd {
  postId?: string;
}
