// Calls and sockets really reach the server, with the cookie jar that Android keeps.
import { randomUUID } from 'node:crypto';
import { DeviceEventEmitter, NativeModules } from 'react-native';
import type { Call, FormField } from '../jest/wire';
import { device, nativeModule } from './device';

/**
 * Entries `a` → `1` and `b` → `2` become `a=1; b=2`, the form of a Cookie header.
 */
const cookieLine = () => [...device.cookies].map((pair) => pair.join('=')).join('; ');

/**
 * Keeps the pair before the first semicolon and drops the attributes. The name ends at the first
 * equals sign, so `sid=ab=c; Path=/` is stored as `sid` → `ab=c`. A line without a pair matches
 * nothing and throws.
 */
function keepCookie(line: string) {
  const [, name, value] = /^([^=]+)=([^;]*)/.exec(line)!;
  if (/max-age=0/i.test(line)) device.cookies.delete(name);
  else device.cookies.set(name, value);
}

/**
 * The one way out for the request module, `fetchBlob` and `download`. It does not judge the
 * status: a 404 comes back like a 200, and callers that care must look.
 */
async function call(url: string, request: Call, withCookies: boolean) {
  if (device.offline) throw new Error('java.net.ConnectException');
  // Header names count in any case. Only text bodies are held to this; a list of form fields or no
  // body passes.
  const isTyped = request.headers.some(([name]) => name.toLowerCase() === 'content-type');
  if (typeof request.body === 'string' && !isTyped)
    throw new Error('Android sends no body without its type.');
  // This adds to the caller's own array, so a header list used for a second call would carry the
  // cookie twice.
  if (withCookies && device.cookies.size > 0) request.headers.push(['cookie', cookieLine()]);
  const answer = await outside.call(url, request);
  const headers: Record<string, string> = {};
  for (const [name, value] of answer.headers) {
    // Repeated headers are folded into one, as in `a, b`. Cookies are therefore kept from each
    // single value: from a folded line `keepCookie` would take the first cookie alone.
    headers[name] = name in headers ? `${headers[name]}, ${value}` : value;
    if (withCookies && name === 'set-cookie') keepCookie(value);
  }
  // Logged once the answer is there, without its query, as in `GET /api/mobile/feed 200`. A call
  // that throws earlier leaves no entry.
  device.calls.push(`${request.method} ${new URL(url).pathname} ${answer.status}`);
  return { ...answer, headers };
}

/**
 * Filled by `sendRequest` when a blob is asked for; an entry stays until the app releases its id.
 */
const blobs = new Map<string, Buffer>();
type BlobData = { blobId: string; type: string; offset: number; size: number };
/**
 * A view on the stored bytes, not a copy: offset 2 and size 3 give bytes 2 to 4. A released id
 * throws.
 */
const piece = ({ blobId, offset, size }: BlobData) => blobs.get(blobId)!.subarray(offset, offset + size);

NativeModules.BlobModule = nativeModule({ release: (id: string) => blobs.delete(id) });
NativeModules.FileReaderModule = {
  readAsText: async (blob: BlobData) => piece(blob).toString(),
  readAsDataURL: async (blob: BlobData) => `data:${blob.type};base64,${piece(blob).toString('base64')}`,
};

type FormPart = { fieldName: string; string: string; uri?: string; type: string; name: string };

async function fieldOf({ fieldName: name, string, uri, type, name: fileName }: FormPart): Promise<FormField> {
  if (!uri) return { name, text: string };
  const { File } = await import('expo-file-system');
  return { name, bytes: await new File(uri).bytes(), type, fileName };
}

/** On a busy machine an answer may come after the last test: nobody is left to hear it, and telling would end the worker. */
const tell = (event: string, ...values: unknown[]) =>
  device.isOver || DeviceEventEmitter.emit(event, ...values);

NativeModules.Networking = nativeModule({
  // The app learns the outcome from events, in this order: response, data, completion. A failure
  // is told in the completion event as text instead of being thrown, and may follow a response
  // already told.
  async sendRequest(
    method: string,
    url: string,
    id: number,
    headers: Call['headers'],
    data: { string?: string; formData?: FormPart[] },
    responseType: string,
    _updates: boolean,
    _timeout: number,
    withCookies: boolean,
  ) {
    const emit = (name: string, ...values: unknown[]) => tell(name, [id, ...values]);
    // Raised before the first wait and lowered in `finally`, so the count also comes right after a
    // failure.
    device.openCalls += 1;
    try {
      const body = data.formData ? await Promise.all(data.formData.map(fieldOf)) : data.string;
      const { status, bytes, ...answer } = await call(url, { method, headers, body }, withCookies);
      emit('didReceiveNetworkResponse', status, answer.headers, url);
      // Status and headers have been told by now, so the app sees an answer begin and then fail.
      if (device.breaksOff?.test(url)) throw new Error('unexpected end of stream');
      if (bytes.length > device.memory) throw new Error('Out of memory while processing network response');
      const blob = {
        blobId: randomUUID(),
        offset: 0,
        size: bytes.length,
        type: answer.headers['content-type'],
      };
      // Stored before the data event, so that a listener can read the blob at once.
      if (responseType === 'blob') blobs.set(blob.blobId, bytes);
      emit(
        'didReceiveNetworkData',
        responseType === 'blob' ? blob : bytes.toString(responseType === 'base64' ? 'base64' : 'utf8'),
      );
      emit('didCompleteNetworkResponse', null);
    } catch (error) {
      emit('didCompleteNetworkResponse', String(error));
    } finally {
      device.openCalls -= 1;
    }
  },
});

/** Writes an answer to a file as it comes, and so needs no memory for it. */
export async function fetchBlob(
  { path }: { path: string },
  _task: string,
  method: string,
  url: string,
  given: Record<string, string>,
  _body: unknown,
  done: (
    failure: string | null,
    kind?: string,
    path?: string,
    answer?: { status: number; headers: object },
  ) => void,
) {
  try {
    const { status, bytes, headers } = await call(url, { method, headers: Object.entries(given) }, true);
    const { File } = await import('expo-file-system');
    // The file is written before the two checks below, so an interrupted or stalled download
    // leaves it behind.
    new File(`file://${path}`).write(new Uint8Array(bytes));
    if (device.breaksOff?.test(url)) throw new Error('Download interrupted.');
    // A stalled download calls `done` neither with success nor with failure.
    if (device.stalls?.test(url)) return;
    done(null, 'path', path, { status, headers });
  } catch (error) {
    done(String(error));
  }
}

/**
 * A closed socket keeps its entry until `dropSockets` clears them all.
 */
const sockets = new Map<number, ReturnType<typeof outside.socket>>();

NativeModules.WebSocketModule = nativeModule({
  connect(url: string, protocols: string[] | null, options: { headers?: object }, id: number) {
    const emit = (name: string, event: object) => tell(`websocket${name}`, { id, ...event });
    // The timer lets `connect` return before the failure is told. No socket is stored, so a later
    // `send` for this id does nothing.
    if (device.offline)
      return void setTimeout(() => emit('Failed', { message: 'java.net.ConnectException' }));
    const origin = new URL(url).origin.replace(/^ws/, 'http');
    // The app's own headers come last and so win over the origin and cookie given here.
    const socket = outside.socket(url, protocols ?? [], { origin, cookie: cookieLine(), ...options.headers });
    sockets.set(id, socket);
    socket.on('open', () => emit('Open', { protocol: socket.protocol }));
    socket.on('message', (data: Buffer, binary) =>
      emit(
        'Message',
        binary ? { type: 'binary', data: data.toString('base64') } : { type: 'text', data: `${data}` },
      ),
    );
    socket.on('close', (code, reason) => emit('Closed', { code, reason: `${reason}` }));
    socket.on('error', ({ message }) => emit('Failed', { message }));
  },
  send: (text: string, id: number) => sockets.get(id)?.send(text),
  sendBinary: (base64: string, id: number) => sockets.get(id)?.send(Buffer.from(base64, 'base64')),
  close(code: number, reason: string, id: number) {
    // For an unknown id both sides of the comparison below are undefined, and nothing is closed.
    const socket = sockets.get(id);
    // Android knows none that is still connecting.
    if (socket?.readyState !== socket?.CONNECTING) socket?.close(code, reason);
  },
});

export const socketStates = () => [...sockets.values()].map(({ readyState }) => readyState);

/** Ends the open sockets, as a lost connection does. */
export function dropSockets() {
  for (const socket of sockets.values()) {
    // Told at once: by the time the socket has ended, the test's modules may be gone.
    if (socket.readyState !== socket.CLOSED) socket.emit('close', 1006, '');
    // The close has been told by hand, so the listeners go, lest the real one tell it again. An
    // empty error listener must stay: ending a socket that is still connecting raises an error,
    // which Node throws if nobody listens.
    socket.removeAllListeners().on('error', () => {});
    socket.terminate();
  }
  sockets.clear();
}

// React Native's request object and socket take the place of Node's. Expo's addresses stay, as on the phone.
const expoGlobals = { URL, URLSearchParams };
// biome-ignore lint/suspicious/noReactNativeDeepImports: the part of the app's start that Jest's preset leaves out.
require('react-native/Libraries/Core/setUpXHR');
// Has to follow the `require`, which puts React Native's own two classes in their place.
Object.assign(globalThis, expoGlobals);

interface DownloadTask {
  isStopped?: boolean;
  emit(name: 'progress', event: { bytesWritten: number; totalBytes: number }): void;
}

interface Destination {
  uri: string;
  bytes(): Promise<Uint8Array>;
  write(bytes: Uint8Array): void;
}

/**
 * `before` holds what an earlier attempt has saved. With 500 bytes of it, numbered 0 to 499, the
 * request asks for `bytes=500-`.
 */
async function download(task: DownloadTask, url: string, to: Destination, before = new Uint8Array()) {
  const headers: Call['headers'] = before.length > 0 ? [['range', `bytes=${before.length}-`]] : [];
  const { status, bytes } = await call(url, { method: 'GET', headers }, false);
  if (status !== 200 && status !== 206) throw new Error(`Unable to download a file: HTTP ${status}`);
  // Only a full answer breaks off. A resumed one, with status 206, runs to its end although the
  // address still matches.
  const breaksOff = status === 200 && device.breaksOff?.test(url);
  // Of 1000 bytes a broken download saves 500; resuming adds the other 500 to them.
  const content = Buffer.concat([before, breaksOff ? bytes.subarray(0, bytes.length / 2) : bytes]);
  to.write(new Uint8Array(content));
  task.emit('progress', { bytesWritten: content.length, totalBytes: content.length });
  if (breaksOff) {
    // A line that has died says nothing of it, and the library waits for a minute.
    await new Promise((resolve) => setTimeout(resolve, 60_000));
    throw new Error('timeout');
  }
  // Told to stop while it has a piece at hand, it never answers.
  if (task.isStopped) await new Promise(() => {});
  return to.uri;
}

const disk = require('../../../node_modules/expo-file-system/mocks/FileSystem');

// Where there is no file, the phone knows no size either.
const { get: sizeOf } = Object.getOwnPropertyDescriptor(disk.FileSystemFile.prototype, 'size')!;
Object.defineProperty(disk.FileSystemFile.prototype, 'size', {
  get() {
    // Calls the getter taken above, since `this.size` would come back here without end.
    return this.exists ? sizeOf!.call(this) : null;
  },
});

// The preset's download fetches nothing.
Object.assign(disk.FileSystemDownloadTask.prototype, {
  start(this: DownloadTask, url: string, to: Destination) {
    return download(this, url, to);
  },
  // The length arrives as text. Anything in the file beyond it is cut off before the rest is asked
  // for.
  async resume(this: DownloadTask, url: string, to: Destination, length: string) {
    return download(this, url, to, (await to.bytes()).slice(0, Number(length)));
  },
  // Only sets a mark, which `download` reads after the file is written and the progress told. The
  // request itself goes on.
  cancel(this: DownloadTask) {
    this.isStopped = true;
  },
});
