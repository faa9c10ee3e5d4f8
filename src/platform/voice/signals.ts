// What travels on the socket of a voice room. The voices themselves go straight from phone to phone.

/** The server says something this often, so that both sides notice a dead line. */
export const BEAT_MS = 20_000;

export interface IceServer {
  urls: string[];
  username?: string;
  credential?: string;
}

export interface VoiceMember {
  identity: string;
  name: string;
  /** By a moderator. The listeners hold to it, for the speaker's own phone might not. */
  muted: boolean;
  speaking: boolean;
}

/** What two members need of each other to find a way between them. */
export type Signal =
  | { type: 'offer' | 'answer'; sdp: string }
  | { type: 'candidate'; candidate: string; sdpMid?: string | null; sdpMLineIndex?: number | null };

export type ToServer = { t: 'signal'; to: string; signal: Signal } | { t: 'speaking'; on: boolean };

export type FromServer =
  /** The newcomer calls everybody who is there, so that two offers never cross. */
  | { t: 'welcome'; others: string[]; iceServers: IceServer[] }
  | { t: 'members'; members: VoiceMember[] }
  | { t: 'signal'; from: string; signal: Signal };
