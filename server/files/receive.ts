import { createWriteStream } from 'node:fs';
import { mkdir, open, rename, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { FastifyRequest } from 'fastify';
import sharp from 'sharp';
import { photoSize } from '@/platform/imaging/geometry';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import { newId } from '../base/store';
import { countUpload } from './allowance';
import { drawInTurn } from './drawing';
import { type Media, uploadsIn } from './files';

const MEGABYTE = 1_000_000;
const LIMITS: Record<Media, number> = {
  photo: 20 * MEGABYTE,
  video: 200 * MEGABYTE,
  sound: 20 * MEGABYTE,
  sealed: 201 * MEGABYTE,
};
const REFUSALS: Record<Media, string> = {
  photo: 'This file is not a photo that Zemb can show.',
  video: 'This file is not a video that Zemb can play.',
  sound: 'This file is not a recording that Zemb can play.',
  sealed: 'This file could not be read.',
};

/** Of all frames together: a small file can unpack to gigabytes. */
const MOST_PIXELS = 110_000_000;

/** Tells a file by its first bytes; its name and type are only what the sender says. */
function extensionOf(head: Buffer, media: Media): string | undefined {
  const ascii = (from: number, to: number) => head.toString('latin1', from, to);
  if (media === 'sealed') return 'bin';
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

async function headOf(file: string): Promise<Buffer> {
  const handle = await open(file);
  const head = Buffer.alloc(16);
  await handle.read(head, 0, 16, 0).finally(() => handle.close());
  return head;
}

/** Draws a picture anew, upright and no larger than a screen needs. Where it was taken stays behind. */
async function redraw(file: string, ownerId: string): Promise<void> {
  const picture = await drawInTurn(ownerId, async () => {
    const source = sharp(file, { animated: true, autoOrient: true, limitInputPixels: MOST_PIXELS });
    const { autoOrient, pageHeight } = await source.metadata();
    // The frames of a picture that moves lie under one another.
    const { width, height } = photoSize({ ...autoOrient, ...(pageHeight && { height: pageHeight }) });
    return source
      .resize(width, height, { fit: 'fill' })
      .jpeg({ quality: 88, force: false })
      .webp({ quality: 88, effort: 2, force: false })
      .toBuffer();
  }).catch(() => {
    throw new Refusal(415, REFUSALS.photo);
  });
  await writeFile(file, picture, { flush: true });
}

/** Stores a file and answers its address. Unless `keepFiles` gives it a use, it is gone after some days. */
export async function saveFile(
  house: House,
  ownerId: string,
  media: Media,
  content: Uint8Array | (Readable & { truncated?: boolean }),
  signal?: AbortSignal,
): Promise<string> {
  const folder = uploadsIn(house.dataDir);
  const id = newId();
  const part = path.join(folder, `${id}.part`);
  try {
    await mkdir(folder, { recursive: true });
    if (content instanceof Readable) {
      await pipeline(content, createWriteStream(part, { flush: true }), { signal });
      if (content.truncated) throw new Refusal(413, 'That file is too large.');
    } else await writeFile(part, content, { flush: true });
    const extension = extensionOf(await headOf(part), media);
    if (!extension) throw new Refusal(415, REFUSALS[media]);
    if (media === 'photo') await redraw(part, ownerId);
    const name = `${id}.${extension}`;
    await house.store.run(
      sql`INSERT INTO file (name, ownerId, media, createdAt) VALUES (${name}, ${ownerId}, ${media}, ${clock.date()})`,
    );
    await rename(part, path.join(folder, name));
    return `/uploads/${name}`;
  } finally {
    await rm(part, { force: true });
  }
}

/** The disk's and the database's errors are ours; all others in reading a form are the sender's. */
const isSendersFault = (error: Error & { syscall?: string; code?: string; statusCode?: number }) =>
  !(
    error instanceof Refusal ||
    error.syscall ||
    error.code?.startsWith('SQLITE') ||
    error.statusCode === 413
  );

/** Takes the one file of a form as the viewer's, and the form's texts. Not for inside a transaction. */
export async function receiveFile(
  request: FastifyRequest,
  house: House,
  media: Media,
  mostBytes = LIMITS[media],
): Promise<{ url: string; fields: Record<string, string> }> {
  const noFile = new Refusal(400, 'There is no file in this request.');
  if (!request.isMultipart()) throw noFile;
  // The form's reader waits for ever for the rest of a file whose sender is gone.
  const cut = new AbortController();
  request.raw.once('error', () => cut.abort());

  const size = Number(request.headers['content-length'] ?? mostBytes);
  const takeBack = await countUpload(house.store, request.viewer.id, size);
  const fields: Record<string, string> = {};
  let url: string | undefined;
  const limits = { files: 1, fileSize: mostBytes, fields: 20, fieldSize: 20_000 };
  try {
    for await (const part of request.parts({ limits })) {
      // Browsers send each line break in a form as two characters, and a text at its limit would be too long.
      if (part.type === 'field') fields[part.fieldname] = String(part.value).replaceAll('\r\n', '\n');
      else url = await saveFile(house, request.viewer.id, media, part.file, cut.signal);
    }
    if (!url) throw noFile;
    return { url, fields };
  } catch (error) {
    // A file that was kept before the rest of its form failed lies on the disk like any other.
    if (!url) await takeBack();
    throw isSendersFault(error as Error) ? new Refusal(400, 'This file did not arrive whole.') : error;
  }
}
