// The content of an opened message was written by somebody else's device: every field may be of any type.
import type { FileSeal } from './envelope';
import type { MessageData, OpenedMessage } from './types';

const KIND = 'com.zemb.kind';
const DATA = 'com.zemb.data';
const REPLY_TO = 'com.zemb.replyTo';
const TARGET = 'com.zemb.target';
const FORWARDED = 'com.zemb.forwarded';
const FILE = 'com.zemb.file';
const STICKER = 'com.zemb.sticker';

export interface AttachedFile extends FileSeal {
  address: string;
  mime: string;
}

/** A message as the engine holds it: its file is named, not yet fetched. */
export type Content = Omit<OpenedMessage, 'mediaUri'> & { file?: AttachedFile };

const TEXT = 'string';
const NUMBER = 'number';
const PLACE = { lat: NUMBER, lon: NUMBER } as const;

const FIELDS = new Map<string, { [Field in keyof MessageData]: typeof TEXT | typeof NUMBER }>([
  ['location', { ...PLACE, name: TEXT }],
  ['live_location', { ...PLACE, until: NUMBER }],
  ['live_update', { target: TEXT, ...PLACE }],
  ['live_stop', { target: TEXT }],
  ['music', { title: TEXT, artist: TEXT, trackId: TEXT, artwork: TEXT }],
  [
    'post',
    { postId: TEXT, authorId: TEXT, name: TEXT, username: TEXT, text: TEXT, createdAt: TEXT, sig: TEXT },
  ],
  ['voice', { duration: NUMBER }],
]);

/** Readers take the body of these for an address when the picture is missing, so no sender chooses it. */
const FIXED_BODIES = new Map([
  ['photo', 'Photo'],
  ['sticker', 'Sticker'],
  ['voice', 'Voice message'],
]);

/** A picture of our own server. Any other address would tell its owner who looked, and when. */
const STICKER_PATH = /^\/(?!api\/)([\w-]+\/)+[\w-]+\.\w+$/;

const SEALED_FILE = /^\/uploads\/[\w-]+\.bin$/;

const malformed = () => new Error('The message is malformed.');

function record(value: unknown): Record<string, unknown> {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) throw malformed();
  return value as Record<string, unknown>;
}

function text(value: unknown, pattern?: RegExp): string {
  if (typeof value !== 'string' || pattern?.test(value) === false) throw malformed();
  return value;
}

function dataOf(kind: string, written: Record<string, unknown>): MessageData | undefined {
  if (kind === 'reaction') return { target: text(written[TARGET]) };
  const fields = FIELDS.get(kind);
  if (!fields || written[DATA] == null) return undefined;
  const given = record(written[DATA]);
  const present = Object.entries(fields).filter(([field]) => given[field] != null);
  if (present.some(([field, type]) => typeof given[field] !== type)) throw malformed();
  return Object.fromEntries(present.map(([field]) => [field, given[field]]));
}

function fileOf(value: unknown): AttachedFile {
  const { address, mime, key, digest } = record(value);
  return { address: text(address, SEALED_FILE), mime: text(mime), key: text(key), digest: text(digest) };
}

export function readContent(json: string): Content {
  const written = record(JSON.parse(json));
  const kind = text(written[KIND] ?? 'text', /^\w{1,40}$/);
  const content: Content = { kind, body: FIXED_BODIES.get(kind) ?? text(written.body) };
  const data = dataOf(kind, written);
  if (data) content.data = data;
  if (written[REPLY_TO] != null) content.replyTo = text(written[REPLY_TO]);
  if (written[FORWARDED] === true) content.forwarded = true;
  if (kind === 'photo' || kind === 'voice') content.file = fileOf(written[FILE]);
  if (kind === 'sticker') content.stickerUrl = text(written[STICKER], STICKER_PATH);
  return content;
}

export function writeContent(content: Omit<Content, 'body'> & { body?: string }): string {
  const isReaction = content.kind === 'reaction';
  return JSON.stringify({
    msgtype: 'm.text',
    body: FIXED_BODIES.get(content.kind) ?? content.body,
    [KIND]: content.kind,
    [DATA]: isReaction ? undefined : content.data,
    [TARGET]: isReaction ? content.data?.target : undefined,
    [REPLY_TO]: content.replyTo,
    [FORWARDED]: content.forwarded,
    [FILE]: content.file,
    [STICKER]: content.stickerUrl,
  });
}

/** The kinds that belong to another message and are no news of their own. */
export const isQuiet = (kind: string): boolean => ['reaction', 'live_update', 'live_stop'].includes(kind);
