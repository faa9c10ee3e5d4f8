import { openLine } from '../network/line';
import {
  CHANNEL_PATH,
  type DeviceFrame,
  type PushMessage,
  type ServerFrame,
  UNREGISTERED,
} from './pushFrames';

interface PushEvents {
  onOpen(): void;
  /** The message is acknowledged once this has succeeded; otherwise it comes again with the next connection. */
  onMessage(message: PushMessage): Promise<void>;
  onGone(slot: string): Promise<void>;
  /** The server does not know this channel. The line has ended. */
  onUnregistered(): void;
}

/** The line to the push server. */
export function openPushLine(origin: string, { onOpen, onMessage, onGone, onUnregistered }: PushEvents) {
  let greeting: DeviceFrame | undefined;
  const line = openLine<ServerFrame>(origin + CHANNEL_PATH, {
    onOpen() {
      if (greeting) line.send(greeting);
      onOpen();
    },
    async onFrame(frame) {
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
    onBreak(code) {
      const isUnknown = code === UNREGISTERED;
      if (isUnknown) onUnregistered();
      return isUnknown;
    },
  });
  return {
    end: line.end,
    /** Asks for deliveries, now and after every reconnect. */
    listen(installation: string, auth: string) {
      const isFirst = !greeting;
      greeting = { kind: 'listen', installation, auth };
      if (isFirst) line.send(greeting);
      line.hurry();
    },
  };
}
