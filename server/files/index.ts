/*
 * Joins the handling of files to the server as one area of tables, routes and a start step. An
 * upload passes through `receiveFile`, which stores it and gives its address, and `handOut`
 * answers that address later. A sweep every minute removes what nothing came to use.
 */
import path from 'node:path';
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { PhotoFields, VideoFields, VoiceFields } from '@/core/uploads';
import { clock, MINUTE } from '../base/clock';
import { PUBLIC } from '../base/gate';
import type { Area, House } from '../base/house';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { serveFolder } from '../base/web';
import { allowanceTable } from './allowance';
import { DEMO_PICTURES, type Media, tables } from './files';
import { type FilePath, handOut } from './handOut';
import { receiveFile } from './receive';
import { removeCutUploads, sweepFiles } from './sweep';

/**
 * Form fields arrive as strings, so even a width or a duration is checked as a short text.
 */
const text = z.string().max(40).optional();

function routes(app: FastifyInstance, house: House) {
  const accept = (address: string, media: Media, told: z.ZodType) =>
    app.post(address, async (request) => {
      const { url, fields } = await receiveFile(request, house, media);
      // Files are judged by what is in them, so nothing else comes of it.
      read(told, fields);
      return { url };
    });
  accept('/api/upload', 'photo', schemaOf<PhotoFields>()(z.object({ purpose: text })));
  accept('/api/videos', 'video', schemaOf<VideoFields>()(z.object({ width: text, height: text })));
  accept('/api/voice-notes/upload', 'sound', schemaOf<VoiceFields>()(z.object({ durationMs: text })));

  // `:name` matches a single segment, so `/uploads/demo/fox.webp` does not end up here.
  app.get<FilePath>('/uploads/:name', PUBLIC, (request, reply) => handOut(house, request, reply));
  serveFolder(app, '/uploads/demo/', DEMO_PICTURES);
  serveFolder(app, '/stickers/', path.join(DEMO_PICTURES, 'stickers'));
}

async function start(house: House) {
  // This deletes whatever ends in `.part`, so it must not run while an upload is being written.
  await removeCutUploads(house);
  return clock.every(MINUTE, () => sweepFiles(house));
}

export const files: Area = { tables: tables + allowanceTable, routes, start };
