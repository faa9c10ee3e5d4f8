import { createHmac } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import type { FastifyReply, FastifyRequest } from 'fastify';
import sharp from 'sharp';
import { IMAGE_WIDTHS } from '@/core/imageWidths';
import { createRecent } from '@/core/recent';
import { clock, DAY, HOUR, SECOND } from '../base/clock';
import { networkOf } from '../base/gate';
import { type House, perHouse } from '../base/house';
import { notFound, Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import { isSameSecret, signedIn, type Viewer, viewerWithId } from '../base/viewer';
import { drawInTurn } from './drawing';
import { DEMO_PICTURES, type FileKind, fileAt, type Media, uploadsIn } from './files';

/** An address stays the same for a period, so that a refresh loads no picture again, and holds for one more. */
const PERIOD = 6 * HOUR;

const GONE = 'This file is no longer available.';

function passFor({ secret }: House, name: string, viewerId: string, period: number): string {
  const mark = createHmac('sha256', secret).update(`file ${name} ${viewerId} ${period}`).digest('base64url');
  return `${viewerId}.${mark.slice(0, 27)}`;
}

const periodNow = () => Math.floor(clock.now() / PERIOD);

/**
 * The phone's picture, audio and video views send no cookies, so an upload's address says who asks. It grants
 * nothing by itself: the file's rule is asked each time. Other addresses stay as they are.
 */
export function signedAddress<Address extends string | null | undefined>(
  house: House,
  viewerId: string,
  address: Address,
): Address | string {
  const file = fileAt(address);
  if (!file || file.isDemo) return address;
  return `/uploads/${file.name}?pass=${passFor(house, file.name, viewerId, periodNow())}`;
}

/** Answers with a stored file, for a route that has itself decided who may have it. */
export function sendFile(
  reply: FastifyReply,
  house: House,
  address: string | null | undefined,
  caching = 'no-store',
) {
  const file = fileAt(address);
  if (!file) throw notFound(GONE);
  return reply
    .header('cache-control', caching)
    .sendFile(file.name, file.isDemo ? DEMO_PICTURES : uploadsIn(house.dataDir));
}

/** The same for a protected photo's preview: its colours, and too few pixels to tell what it shows. */
export async function sendPreview(reply: FastifyReply, house: House, address: string) {
  const file = fileAt(address);
  if (!file) throw notFound(GONE);
  const photo = await readFile(path.join(file.isDemo ? DEMO_PICTURES : uploadsIn(house.dataDir), file.name));
  const preview = await drawInTurn(reply.request.viewer.id, () =>
    sharp(photo).resize(48, 48, { fit: 'inside' }).blur(2).jpeg().toBuffer(),
  );
  return reply.header('cache-control', 'no-store').type('image/jpeg').send(preview);
}

/** What a morning's first page shows is the same for a whole circle, and each picture takes up to 0.3 s to make. */
const smallerOnes = perHouse(() => createRecent<Promise<Buffer | undefined>>(200));

/** The photo no wider than it is to be drawn; nothing where it moves, or is no wider anyway. */
function smaller(house: House, name: string, width: number, who: string): Promise<Buffer | undefined> {
  const made = smallerOnes(house);
  const key = `${name} ${width}`;
  const draw = async () => {
    const whole = sharp(path.join(uploadsIn(house.dataDir), name));
    const kept = await whole.metadata();
    if (kept.pages || kept.width <= width) return undefined;
    return whole.resize(width).webp({ quality: 80, effort: 0 }).toBuffer();
  };
  const photo = made.get(key) ?? drawInTurn(who, draw).catch(() => void made.delete(key));
  made.set(key, photo);
  return photo;
}

export const fileKindsOf = (house: House): FileKind[] => house.areas.flatMap((area) => area.files ?? []);

export interface FilePath {
  Params: { name: string };
  Querystring: { pass?: string; width?: string };
}

async function passHolder(house: House, name: string, pass = ''): Promise<Viewer | undefined> {
  const [viewerId] = pass.split('.');
  const isGood = [0, 1].some((age) => isSameSecret(pass, passFor(house, name, viewerId, periodNow() - age)));
  return isGood ? viewerWithId(house.store, viewerId) : undefined;
}

/** A refusal for want of a sign-in would make the app sign out, so it is told as a missing file. */
const cookieHolder = (house: House, request: FastifyRequest) =>
  signedIn(house, request).catch((error) => {
    if (!(error instanceof Refusal)) throw error;
    return undefined;
  });

/** The one way to an upload by its address. */
export async function handOut(house: House, request: FastifyRequest<FilePath>, reply: FastifyReply) {
  const { store } = house;
  const { name } = request.params;
  const holder = await passHolder(house, name, request.query.pass);
  const viewer = holder ?? (await cookieHolder(house, request));
  const uses = await store.all<{ ownerId: string; media: Media; kind: string | null; subjectId: string }>(
    sql`SELECT ownerId, media, kind, subjectId FROM file LEFT JOIN fileUse USING (name) WHERE name = ${name}`,
  );
  const width = Number(request.query.width);
  const send = async (caching: string) => {
    // Captures of a view lose pictures that do not say so.
    reply.header('access-control-allow-origin', '*');
    const isSized = uses[0].media === 'photo' && IMAGE_WIDTHS.includes(width);
    const photo = isSized && (await smaller(house, name, width, viewer?.id ?? networkOf(request.ip)));
    if (!photo) return sendFile(reply, house, `/uploads/${name}`, caching);
    return reply.header('cache-control', caching).type('image/webp').send(photo);
  };
  // Without a pass the address is the same for the next person who signs in to this browser.
  const privately = holder ? `private, max-age=${PERIOD / SECOND}` : 'private, no-cache';

  for (const { ownerId, kind, subjectId } of uses) {
    if (kind === null && ownerId === viewer?.id) return send('no-store');
    const rule = fileKindsOf(house).find((each) => each.name === kind);
    if (!rule || rule.seenBy === 'nobody') continue;
    const id = sql`${subjectId}`;
    const isOpen = rule.seenBy === 'anybody';
    const maySee = rule.seenBy === 'anybody' ? sql`1` : viewer ? rule.seenBy(viewer, id) : sql`0`;
    if (await store.get(sql`SELECT 1 WHERE (${rule.lasts(id)}) AND (${maySee})`)) {
      return send(isOpen ? `public, max-age=${DAY / SECOND}` : privately);
    }
  }
  throw notFound(GONE);
}
