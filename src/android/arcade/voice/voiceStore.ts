// One player's part in a table's voice. Joins and leaves overlap in time: whatever an earlier one has begun gives up at
// its next step.
import { type RequestOptions, request } from '@/core/api';
import { failureMessage } from '@/core/failure';
import { createStore } from '@/core/store';
import { createCalls } from '@/core/wanted';
import { askForMicrophone } from '@/platform/audio/recorder';
import { createQueue } from '@/platform/queue';
import type { VoiceConnection } from '@/platform/voice/voiceRoom';
import { type RoomVoice, roomPath, type SentVoice, type VoiceGrant, type VoiceMode } from '../table/room';

interface VoiceState {
  status: 'off' | 'connecting' | 'on';
  /** The player wants it on, and no moderator has muted them. */
  micOn: boolean;
  speaking: string[];
  error: string | null;
}

export interface TableVoice extends VoiceState {
  join(): void;
  leave(): void;
  toggleMic(): void;
  setMode(mode: VoiceMode): void;
}

/** The client is fetched and prepared when somebody first talks. */
const voiceClient = () => import('@/platform/voice/voiceRoom');

/** The phone has one call audio: a start must follow the stop before it, even that of another screen. */
const onAudioChain = createQueue();

type VoiceStore = ReturnType<typeof tableVoice>;

/** At whichever table. */
let joinedLast: VoiceStore | undefined;

/** By table, while it is open. */
const open = new Map<string | undefined, VoiceStore>();

/**
 * A table can be opened anew, by a nudge say, while its screen still lies below: both have one voice, and whoever talks on
 * one of them talks on.
 */
export const voiceAt = (roomId: string | undefined, copy: (en: string, ar: string) => string): VoiceStore =>
  open.get(roomId) ?? tableVoice(roomId, copy);

export function tableVoice(roomId: string | undefined, copy: (en: string, ar: string) => string) {
  const held = createStore<VoiceState>({ status: 'off', micOn: true, speaking: [], error: null });
  const change = held.patch;
  const post = <Answer>(word: string, body: object, options?: RequestOptions) =>
    request<Answer>(`${roomPath(roomId ?? '')}/voice/${word}`, { method: 'POST', body, ...options });

  const joins = createCalls();
  /** Those of this table that are open, one above the other. */
  let screens = 0;
  let connection: VoiceConnection | undefined;
  /** A browser's question may be waved away without an answer, and the next tap then asks anew. */
  let isAsking = false;
  let wish = true;
  let voice: RoomVoice | undefined;
  let connectedRoom: string | undefined;
  /** The voice room that the table named when this was last acted upon. */
  let followedRoom: string | undefined;

  async function connect(url: string, token: string, current: () => boolean) {
    const client = await voiceClient();
    if (!current()) return;
    let own: VoiceConnection | undefined;
    try {
      await client.startCallAudio();
      if (!current()) return;
      own = client.createConnection({
        onSpeakers(speakers) {
          if (current()) change({ speaking: speakers.map(({ name, identity }) => name || identity) });
        },
        onDisconnected() {
          if (current()) leave();
        },
      });
      connection = own;
      await own.connect(url, token);
      // A moderator's mute may arrive while the microphone is being switched.
      for (let set: boolean | undefined; current() && set !== held.get().micOn; ) {
        set = held.get().micOn;
        await own.setMicrophone(set);
      }
      if (current()) change({ status: 'on' });
    } finally {
      if (!current() || held.get().status !== 'on') {
        if (connection === own) connection = undefined;
        own?.disconnect();
        await client.stopCallAudio().catch(() => {});
      }
    }
  }

  async function join() {
    if (!roomId || (held.get().status !== 'off' && !isAsking)) return;
    const current = joins.begin();
    joinedLast = own;
    followedRoom = voice?.roomName;
    change({ status: 'connecting', error: null });
    try {
      isAsking = true;
      const allowed = await askForMicrophone();
      if (!current()) return;
      isAsking = false;
      if (!allowed) {
        throw new Error(
          copy('Allow the microphone in Settings to use voice.', 'فعّل المايك من الإعدادات عشان تتكلم.'),
        );
      }
      // Often nobody has asked for it: each visit to the Storyteller's booth has the whole town connect anew.
      const { configured, url, token, roomName } = await post<VoiceGrant>('token', {}, { again: true });
      if (!current()) return;
      if (!configured || !url || !token) {
        throw new Error(copy("Voice isn't available at this table.", 'الصوت مو متاح على هذي الطاولة.'));
      }
      connectedRoom = roomName;
      await onAudioChain(() => connect(url, token, current));
      if (current()) followRoom();
    } catch (failure) {
      const error = failureMessage(failure, copy('Please try again.', 'حاول مرة ثانية.'));
      if (current()) change({ status: 'off', error });
    }
  }

  function leave() {
    joins.drop();
    const left = connection;
    connection = undefined;
    change({ status: 'off', speaking: [] });
    if (!left) return;
    left.disconnect();
    onAudioChain(async () => (await voiceClient()).stopCallAudio()).catch(() => {});
  }

  function switchMicrophone() {
    const micOn = wish && !voice?.voiceModMuted && !voice?.hushed;
    if (micOn === held.get().micOn) return;
    change({ micOn });
    if (held.get().status === 'on') connection?.setMicrophone(micOn).catch(() => {});
  }

  /** Once for each new name: a grant that is ahead of the held room must not set off one join after another. */
  function followRoom() {
    const name = voice?.roomName;
    if (held.get().status !== 'on' || !name || name === followedRoom) return;
    followedRoom = name;
    if (name === connectedRoom) return;
    leave();
    void join();
  }

  const tell = (news: SentVoice) =>
    post('mode', news, { again: true, chooses: 'mode' in news ? 'mode' : 'microphone' }).then(
      () => change({ error: null }),
      (failure) => change({ error: failureMessage(failure, '') || null }),
    );

  const own = {
    held,
    join,
    leave,
    open() {
      screens += 1;
      open.set(roomId, own);
    },
    /** Its table comes into sight. Another may lie hidden below, and nobody would know that they are still heard there. */
    show() {
      if (joinedLast !== own) joinedLast?.leave();
    },
    close() {
      screens -= 1;
      if (screens > 0) return;
      open.delete(roomId);
      leave();
    },
    setMode: (mode: VoiceMode) => tell({ mode }),
    toggleMic() {
      if (voice?.voiceModMuted) return;
      wish = voice?.hushed || !wish;
      if (voice) voice = { ...voice, hushed: false };
      switchMicrophone();
      void tell({ micMuted: !wish });
    },
    /** Takes what a new room says about the player's voice. */
    follow(news: RoomVoice | undefined) {
      voice = news;
      switchMicrophone();
      followRoom();
    },
  };
  return own;
}
