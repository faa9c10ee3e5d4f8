// A voice room: a direct link to every other member, arranged over a socket of our server.
import { closeSocket } from '../network/closeSocket';
import { type PeerLink, peerLink } from './peerLink';
import { onPhoneCall, openMicrophone, type Stream } from './rtc';
import { BEAT_MS, type FromServer, type IceServer, type ToServer, type VoiceMember } from './signals';

export { startCallAudio, stopCallAudio } from './rtc';

const METER_MS = 200;
const LOUD = 0.02;
/** A speaker stays one over the pauses between words. */
const HOLD_MS = 700;
const FIRST_WORD_MS = 10_000;

export interface VoiceEvents {
  onSpeakers(speakers: Pick<VoiceMember, 'identity' | 'name'>[]): void;
  onDisconnected(): void;
}

export interface VoiceConnection {
  /** Ends once the server has let us in. The microphone is off until it is switched on. */
  connect(url: string, token: string): Promise<void>;
  setMicrophone(on: boolean): Promise<void>;
  disconnect(): void;
}

export function createConnection({ onSpeakers, onDisconnected }: VoiceEvents): VoiceConnection {
  const links = new Map<string, PeerLink>();
  let members: VoiceMember[] = [];
  let iceServers: IceServer[] = [];
  let microphone: Stream | undefined;
  let socket: WebSocket | undefined;
  let ended = false;
  let micOn = false;
  /** The room is silent in both directions meanwhile. */
  let inPhoneCall = false;
  let meter: ReturnType<typeof setInterval> | undefined;
  let silence: ReturnType<typeof setTimeout> | undefined;
  let failConnecting = () => {};

  const track = () => microphone?.getAudioTracks()[0];
  const send = (message: ToServer) =>
    socket?.readyState === WebSocket.OPEN && socket.send(JSON.stringify(message));

  const memberCalled = (name: string) => members.find(({ identity }) => identity === name);
  const isAudible = (name: string) => !inPhoneCall && !memberCalled(name)?.muted;

  function linkTo(to: string, own: Stream): PeerLink {
    const link = links.get(to) ?? peerLink(own, iceServers, (signal) => send({ t: 'signal', to, signal }));
    links.set(to, link);
    link.setAudible(isAudible(to));
    return link;
  }

  function followMembers() {
    for (const [identity, link] of links) {
      if (memberCalled(identity)) link.setAudible(isAudible(identity));
      else {
        link.close();
        links.delete(identity);
      }
    }
  }

  async function hear(told: FromServer, own: Stream) {
    if (ended) return;
    if (told.t === 'signal') return linkTo(told.from, own).hear(told.signal);
    if (told.t === 'welcome') {
      iceServers = told.iceServers;
      await Promise.all(told.others.map((identity) => linkTo(identity, own).call()));
    } else {
      members = told.members;
      followMembers();
      onSpeakers(members.filter(({ speaking }) => speaking));
    }
  }

  /** Each phone measures only itself, and the server tells the others. */
  function reportSpeech() {
    let loudAt = 0;
    let reported = false;
    meter = setInterval(async () => {
      const [anyLink] = links.values();
      if (anyLink && (await anyLink.level().catch(() => 0)) > LOUD) loudAt = Date.now();
      const on = track()?.enabled === true && Date.now() - loudAt < HOLD_MS;
      if (on !== reported) send({ t: 'speaking', on });
      reported = on;
    }, METER_MS);
  }

  const stopListening = onPhoneCall((taken) => {
    inPhoneCall = taken;
    for (const [identity, link] of links) link.setAudible(isAudible(identity));
    void setMicrophone(micOn);
  });

  function disconnect() {
    ended = true;
    stopListening();
    clearInterval(meter);
    clearTimeout(silence);
    if (socket) closeSocket(socket);
    members = [];
    followMembers();
    track()?.stop();
    failConnecting();
  }

  async function setMicrophone(on: boolean) {
    micOn = on;
    const own = track();
    if (own) own.enabled = on && !inPhoneCall;
  }

  async function connect(url: string, token: string) {
    const own = await openMicrophone();
    microphone = own;
    if (ended) return disconnect();
    await setMicrophone(false);
    const line = new WebSocket(`${url}?token=${encodeURIComponent(token)}`);
    socket = line;

    await new Promise<void>((admitted, refused) => {
      let connected = false;
      failConnecting = () => refused(new Error());
      const lost = () => {
        if (ended) return;
        disconnect();
        if (connected) onDisconnected();
      };
      silence = setTimeout(lost, FIRST_WORD_MS);
      line.onclose = lost;
      // Unplugged, or taken back in the browser: nobody would hear what is said into it.
      own.getAudioTracks()[0].onended = lost;

      // One after another: a candidate is of no use before its offer. One bad link leaves the others alone.
      let heard = Promise.resolve();
      line.onmessage = ({ data }) => {
        if (ended) return;
        connected = true;
        admitted();
        clearTimeout(silence);
        silence = setTimeout(lost, 2.5 * BEAT_MS);
        heard = heard.then(() => hear(JSON.parse(data), own)).catch(() => {});
      };
      reportSpeech();
    });
  }

  return { connect, setMicrophone, disconnect };
}
