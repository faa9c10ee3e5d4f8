import { createWriteStream, mkdirSync } from 'node:fs';
import { open, rename, rm } from 'node:fs/promises';
import path from 'node:path';
import { pipeline } from 'node:stream/promises';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { House } from '../base/house';
import { Refusal } from '../base/refusal';
import { newId } from '../base/store';

/** Pictures of the demo lie in the source tree and are served beside the uploads. */
export const DEMO_PICTURES = path.join(import.meta.dirname, '../demo/pictures');

type Media = 'photo' | 'video' | 'sound';

const MEGABYTE = 1_000_000;
const LIMITS: Record<Media, number> = { photo: 20 * MEGABYTE, video: 200 * MEGABYTE, sound: 20 * MEGABYTE };
const REFUSALS: Record<Media, string> = {
  photo: 'This file is not a photo that Zemb can show.',
  video: 'This file is not a video that Zemb can play.',
  sound: 'This file is not a recording that Zemb can play.',
};

/** Tells a file by its first bytes; its name and type are only what the sender says. */
function extensionOf(head: Buffer, media: Media): string | undefined {
  const ascii = (from: number, to: number) => head.toString('latin1', from, to);
  if (media === 'photo') {
    if (head.readUIntBE(0, 3) === 0xffd8ff) return 'jpg';
    if (ascii(1, 4) === 'PNG') return 'png';
    if (/^GIF8[79]a/.test(ascii(0, 6))) return 'gif';
    return ascii(0, 4) === 'RIFF' && ascii(8, 12) === 'WEBP' ? 'webp' : undefined;
  }
  if (ascii(4, 8) === 'ftyp') return media === 'video' ? 'mp4' : 'm4a';
  // What browsers record.
  if (head.readUInt32BE(0) === 0x1a45dfa3) return 'webm';
  if (media === 'video') return undefined;
  if (ascii(0, 3) === 'ID3' || head.readUInt16BE(0) >= 0xfff0) return 'mp3';
  if (ascii(0, 4) === 'OggS') return 'ogg';
  return ascii(0, 4) === 'RIFF' && ascii(8, 12) === 'WAVE' ? 'wav' : undefined;
}

const TYPES: Record<string, string> = {
  jpg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
};

/** The file behind an address that an upload answered, for pictures that are handed out one reader at a time. */
export function mediaFile(house: House, url: string | null | undefined) {
  const [, folder, name, extension] = /^\/uploads\/(demo\/)?([\w/-]+\.(\w+))$/.exec(url ?? '') ?? [];
  if (!name || !TYPES[extension]) return undefined;
  const root = folder ? DEMO_PICTURES : path.join(house.dataDir, 'uploads');
  return { path: path.join(root, name), type: TYPES[extension] };
}

export interface Received {
  /** File name in the uploads folder. */
  name: string;
  fields: Record<string, string>;
}

/** Takes the one file of a form, and the form's texts. */
export async function receiveFile(request: FastifyRequest, house: House, media: Media): Promise<Received> {
  if (!request.isMultipart()) throw new Refusal(400, 'There is no file in this request.');
  const folder = path.join(house.dataDir, 'uploads');
  const fields: Record<string, string> = {};
  let name: string | undefined;
  const limits = { files: 1, fileSize: LIMITS[media], fields: 12, fieldSize: 20_000 };
  for await (const part of request.parts({ limits })) {
    if (part.type === 'field') {
      fields[part.fieldname] = String(part.value);
      continue;
    }
    const id = newId();
    const raw = path.join(folder, `${id}.part`);
    try {
      await pipeline(part.file, createWriteStream(raw));
      if (part.file.truncated) throw new Refusal(413, 'That file is too large.');
      const file = await open(raw);
      const head = Buffer.alloc(16);
      await file.read(head, 0, 16, 0).finally(() => file.close());
      const extension = extensionOf(head, media);
      if (!extension) throw new Refusal(415, REFUSALS[media]);
      name = `${id}.${extension}`;
      await rename(raw, path.join(folder, name));
    } catch (error) {
      // Senders lose their connection half-way, and such pieces would fill the disk.
      await rm(raw, { force: true });
      throw error;
    }
  }
  if (!name) throw new Refusal(400, 'There is no file in this request.');
  return { name, fields };
}

export function routes(app: FastifyInstance, house: House) {
  mkdirSync(path.join(house.dataDir, 'uploads'), { recursive: true });

  const accept = (address: string, media: Media) =>
    app.post(address, async (request) => {
      const { name } = await receiveFile(request, house, media);
      return { url: `/uploads/${name}` };
    });
  accept('/api/upload', 'photo');
  accept('/api/videos', 'video');
  accept('/api/voice-notes/upload', 'sound');
}
