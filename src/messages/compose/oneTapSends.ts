import { playDmSent } from '@/core/audio/sounds';
import type { VoiceTake } from '@/media/voice/voiceSession';
import { askForLocation, currentPosition } from '@/platform/sensors/location';
import type { SongCandidate } from '../pickers/Songs';
import type { ChatSender } from './chatSender';
import type { SpokenTake } from './spokenTake';

interface Host extends Pick<ChatSender, 'send'> {
  whileBusy<Result>(work: () => Promise<Result>): Promise<Result>;
  /** For what needs the device before there is anything to send. */
  prepare(fallback: string, work: () => Promise<unknown>): Promise<void>;
}

/** The messages that go out as soon as they are chosen. */
export function createOneTapSends({ send, whileBusy, prepare }: Host) {
  let isLocating = false;
  return {
    /** Inside a house the phone takes seconds to find itself. A second tap meanwhile means the same place. */
    async sendPlace() {
      if (isLocating) return;
      isLocating = true;
      await prepare('Could not find your location.', async () => {
        if (!(await askForLocation())) throw new Error('Location access is needed to share a place.');
        const { latitude: lat, longitude: lon } = await currentPosition('balanced');
        const data = { lat, lon, name: 'Location' };
        await whileBusy(() => send({ kind: 'location', body: 'Location', data }));
      });
      isLocating = false;
    },

    sendVoice: (spoken: SpokenTake, take: VoiceTake) =>
      whileBusy(async () => {
        if (await spoken.send(take)) playDmSent('voice');
      }),

    sendSticker: ({ id, kind }: { id: string; kind: string }) =>
      whileBusy(async () => {
        if (await send({ kind: 'sticker', body: '', sticker: { id, kind } })) playDmSent('sticker');
      }),

    sendSong: ({ title, artist, trackId }: SongCandidate) =>
      whileBusy(() => send({ kind: 'music', body: title, data: { title, artist: artist ?? '', trackId } })),

    react: (messageId: string, emoji: string) =>
      whileBusy(() => send({ kind: 'reaction', body: emoji, data: { target: messageId } })),
  };
}
