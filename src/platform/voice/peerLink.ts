import { meterOf, playStream, RTCPeerConnection, type Stream } from './rtc';
import type { IceServer, Signal } from './signals';

/** Silence is not sent, and speech needs little: at a table of twelve every phone feeds eleven links. */
const thrifty = (sdp = '') =>
  sdp.replace('useinbandfec=1', 'useinbandfec=1;usedtx=1;maxaveragebitrate=24000');

export type PeerLink = ReturnType<typeof peerLink>;

/** The line to one other member of a voice room, in both directions. */
export function peerLink(microphone: Stream, iceServers: IceServer[], tell: (signal: Signal) => void) {
  const link = new RTCPeerConnection({ iceServers });
  let calling = false;
  let audible = true;
  /** The other's. What a phone is told of it before it has come is lost, and counts as done. */
  let voice: { enabled: boolean } | null | undefined;
  let stopPlaying = () => {};
  let meter: ReturnType<typeof meterOf> | undefined;

  async function describe(type: 'offer' | 'answer', iceRestart = false) {
    const made = await (type === 'offer' ? link.createOffer({ iceRestart }) : link.createAnswer());
    const description = { type, sdp: thrifty(made.sdp) };
    // Sent first: the candidates that it sets off must not overtake it.
    tell(description);
    await link.setLocalDescription(description);
  }

  function setAudible(wanted: boolean) {
    audible = wanted;
    if (voice) voice.enabled = audible;
  }

  link.addTrack(microphone.getAudioTracks()[0], microphone);
  link.addEventListener('icecandidate', ({ candidate: found }) => {
    if (!found?.candidate) return;
    const { candidate, sdpMid, sdpMLineIndex } = found;
    tell({ type: 'candidate', candidate, sdpMid, sdpMLineIndex });
  });
  link.addEventListener('track', ({ track, streams }) => {
    voice = track;
    setAudible(audible);
    stopPlaying();
    stopPlaying = playStream(streams[0]);
  });
  link.addEventListener('connectionstatechange', () => {
    if (calling && link.connectionState === 'failed') describe('offer', true).catch(() => {});
  });

  return {
    setAudible,
    call() {
      calling = true;
      return describe('offer');
    },
    async hear(signal: Signal) {
      if (signal.type === 'candidate') return link.addIceCandidate(signal);
      await link.setRemoteDescription(signal);
      if (signal.type === 'offer') await describe('answer');
    },
    /** How loud the own microphone is, from 0 to 1. */
    level(): Promise<number> {
      meter ??= meterOf(microphone, link);
      return meter.level();
    },
    close() {
      stopPlaying();
      meter?.stop();
      link.close();
    },
  };
}
