import { playDmSent } from '@/core/audio/sounds';
import type { Sticker } from '@/media/stickers/stickerTypes';
import type { VoiceTake } from '@/media/voice/voiceSession';
import { askForLocation, currentPosition } from '@/platform/sensors/location';
import type { SongCandidate } from '../pickers/Songs';
import type { ChatSender } from './chatSender';
import type { SpokenTake } from './spokenTake';

interface Host extends Pick<ChatSender, 'send'> {
  /** For what needs the device before there is anything to send. */
  prepare(fallback: string, work: () => Promise<unknown>): Promise<void>;
}

/** The messages that go out as soon as they are chosen. */
export function createOneTapSends({ send, prepare }: Host) {
  let isLocating = false;
  return {
    /** Inside a house the phone takes seconds to find itself. A second tap meanwhile means the same place. */
    sendPlace: () =>
      prepare('Could not find your location.', async () => {
        // A browser's question may be waved away without an answer, and the next tap then asks anew.
        if (!(await askForLocation())) throw new Error('Location access is needed to share a place.');
        if (isLocating) return;
        isLocating = true;
        const { latitude: lat, longitude: lon } = await currentPosition('balanced').finally(() => {
          isLocating = false;
        });
        await send({ kind: 'location', body: 'Location', data: { lat, lon, name: 'Location' } });
      }),

    async sendVoice(spoken: SpokenTake, take: VoiceTake) {
      if (await spoken.send(take)) playDmSent('voice');
    },

    async sendSticker({ id, kind, url, fallbackUrl }: Sticker) {
      const sticker = { id, kind, url: url ?? fallbackUrl };
      if (await send({ kind: 'sticker', body: '', sticker })) playDmSent('sticker');
    },

    sendSong: ({ title, artist, trackId }: SongCandidate) =>
      send({ kind: 'music', body: title, data: { title, artist: artist ?? '', trackId } }),

    react: (messageId: string, emoji: string) =>
      send({ kind: 'reaction', body: emoji, data: { target: messageId } }),
  };
}
