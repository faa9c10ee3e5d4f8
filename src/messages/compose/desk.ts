import type { Store } from '@/core/store';
import type { ThreadStore } from '../thread/threadStore';
import type { AttachedPhoto } from './attachedPhotos';
import type { FieldState } from './chatField';

export interface ComposerState extends FieldState {
  photos: readonly AttachedPhoto[];
}

/** What is being written in one chat. It outlives the chat's screens, and is the same on each of them. */
export interface Desk {
  userId: string;
  store: Store<ComposerState>;
  /** As the screen has it that is in front, or was last. */
  chat: ThreadStore;
  /** How many screens show the chat. */
  screens: number;
}
