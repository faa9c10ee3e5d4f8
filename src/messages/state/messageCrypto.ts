import { createEvent } from '@/platform/event';
import { files } from '@/platform/storage/files';
import { ZembNative } from '@/platform/zembNative';
import { type Json, json } from '@/platform/zembNative/answers';
import type { Engine } from '../engine/engine';
import type { PinState } from '../engine/types';

const folder = `${files.cache}zemb-messages/`;

const pinState = createEvent<[userId: string, pin: PinState]>();

/** Hears how an account's Message PIN stands each time the engine came across it. */
export const onPinState = pinState.on;

let open: { userId: string; engine: Promise<Engine>; closing: AbortController } | undefined;

async function close(): Promise<void> {
  open?.closing.abort();
  open = undefined;
  files.remove(folder);
}

async function configure(userId: string, origin: string): Promise<Json<PinState>> {
  if (open?.userId !== userId) {
    open?.closing.abort();
    const closing = new AbortController();
    const engine = import('./deviceEngine').then(({ openEngine }) =>
      openEngine({
        userId,
        origin,
        folder,
        closed: closing.signal,
        onPinState: (pin) => pinState.tell(userId, pin),
      }),
    );
    open = { userId, engine, closing };
    // A download that failed is tried again by the next call.
    engine.catch(() => {
      if (open?.engine === engine) open = undefined;
    });
  }
  return json(await (await open.engine).start());
}

function engine(): Promise<Engine> {
  return open?.engine ?? Promise.reject(new Error('Could not open encrypted messages.'));
}

type Result<Name extends keyof Engine> = Awaited<ReturnType<Engine[Name]>>;

const passed =
  <Name extends keyof Engine>(name: Name) =>
  async (...args: Parameters<Engine[Name]>): Promise<Result<Name>> =>
    Reflect.apply((await engine())[name], undefined, args);

const asJson =
  <Name extends keyof Engine>(name: Name) =>
  async (...args: Parameters<Engine[Name]>): Promise<Json<Result<Name>>> =>
    json(await passed(name)(...args));

/**
 * The device services together with the messaging engine. Structured answers are JSON text, for `read`. Screens do not call
 * `configure` and `pin` themselves: they await `initialize` or `unlock` of `useMessages`.
 */
export const MessageCrypto = {
  ...ZembNative,
  configure,
  close,
  pin: asJson('pin'),
  changePin: passed('changePin'),
  devices: asJson('devices'),
  removeDevice: asJson('removeDevice'),
  withNewKeys: passed('withNewKeys'),
  sync: passed('sync'),
  openRoom: passed('openRoom'),
  decrypt: asJson('decrypt'),
  decryptPreview: asJson('decryptPreview'),
  send: passed('send'),
  sendPhoto: passed('sendPhoto'),
  sendVoice: passed('sendVoice'),
  sendSticker: passed('sendSticker'),
  editText: passed('editText'),
  forward: passed('forward'),
};
