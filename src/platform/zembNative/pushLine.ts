import type { Beat } from '../network/beat';
import { openLine } from '../network/line';
import { STANDING_BEAT } from '../system/staying';
import {
  CHANNEL_PATH,
  type DeviceFrame,
  type PushMessage,
  type ServerFrame,
  UNREGISTERED,
} from './pushFrames';

interface PushEvents {
  onOpen(): void;
  /** The line was up, and is not any more. It comes back by itself. */
  onLost(): void;
  /** The message is acknowledged once this has succeeded; otherwise it comes again with the next connection. */
  onMessage(message: PushMessage): Promise<void>;
  onGone(slot: string): Promise<void>;
  /** The server does not know this channel. The line has ended. */
  onUnregistered(): void;
}

/** The line to the push server. */
export function openPushLine(
  origin: string,
  { onOpen, onLost, onMessage, onGone, onUnregistered }: PushEvents,
) {
  let greeting: DeviceFrame | undefined;
  let wasUp = false;
  const events = {
    onOpen() {
      wasUp = true;
      if (greeting) line.send(greeting);
      onOpen();
    },
    async onFrame(frame: Exclude<ServerFrame, Beat>) {
      let done: DeviceFrame;
      if (frame.kind === 'gone') {
        await onGone(frame.slot);
        done = frame;
      } else {
        await onMessage(frame.message);
        done = { kind: 'shown', id: frame.message.id };
      }
      line.send(done);
    },
    onBreak(code?: number) {
      const isUnknown = code === UNREGISTERED;
      if (isUnknown) onUnregistered();
      else if (wasUp) onLost();
      wasUp = false;
      return isUnknown;
    },
  };
  const line = openLine<ServerFrame>(origin + CHANNEL_PATH, events, STANDING_BEAT);
  return {
    end: line.end,
    up: line.up,
    /** Asks for deliveries, now and after every reconnect. */
    listen(installation: string, auth: string) {
      const isFirst = !greeting;
      greeting = { kind: 'listen', installation, auth, beat: STANDING_BEAT };
      if (isFirst) line.send(greeting);
      line.hurry();
    },
  };
}
