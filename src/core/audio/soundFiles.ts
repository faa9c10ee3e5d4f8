/*
 * Ties the name of each interface sound to the audio asset bundled for it, so that callers ask for
 * a sound by name and need no path. The names are also the type that playing functions accept, so
 * a misspelt one fails to compile.
 */
import type { SoundFile } from '@/platform/audio/sounds';

/**
 * `satisfies` checks the values but keeps the exact keys; a `Record<string, SoundFile>` annotation
 * would let any string pass as a `UiSound`. Keys and file names may differ: `ping_yes` loads
 * `message_ping_hai.mp3`. The bundler needs literal paths in `require`.
 */
export const SOUND_FILES = {
  refresh: require('../../../assets/sounds/refresh.mp3'),
  post_shared: require('../../../assets/sounds/post_shared.mp3'),
  sheep_baa: require('../../../assets/sounds/sheep_baa.mp3'),
  chicken_cluck: require('../../../assets/sounds/chicken_cluck.mp3'),
  chooser_open: require('../../../assets/sounds/chooser_open.mp3'),
  chooser_close: require('../../../assets/sounds/chooser_close.mp3'),
  chooser_select: require('../../../assets/sounds/chooser_select.mp3'),
  message_sent: require('../../../assets/sounds/message_sent.mp3'),
  message_received: require('../../../assets/sounds/message_received.mp3'),
  message_audio_sent: require('../../../assets/sounds/message_audio_sent.mp3'),
  message_audio_received: require('../../../assets/sounds/message_audio_received.mp3'),
  message_sticker_sent: require('../../../assets/sounds/message_sticker_sent.mp3'),
  message_sticker_received: require('../../../assets/sounds/message_sticker_received.mp3'),
  ping_call: require('../../../assets/sounds/message_ping_call.mp3'),
  ping_yes: require('../../../assets/sounds/message_ping_hai.mp3'),
  ping_no: require('../../../assets/sounds/message_ping_nai.mp3'),
  ping_nudge: require('../../../assets/sounds/message_ping_nudge.mp3'),
  friend_request: require('../../../assets/sounds/friend_request.mp3'),
  friend_added: require('../../../assets/sounds/friend_added.mp3'),
  moon_drop: require('../../../assets/sounds/moon_drop.mp3'),
  tooltip: require('../../../assets/sounds/tooltip.mp3'),
  announcement: require('../../../assets/sounds/announcement.mp3'),
} satisfies Record<string, SoundFile>;

/**
 * Follows the table's keys, so removing an entry breaks the callers that still name it.
 */
export type UiSound = keyof typeof SOUND_FILES;
