import path from 'node:path';
import type { FastifyInstance } from 'fastify';
import { clock, MINUTE } from '../base/clock';
import { PUBLIC } from '../base/gate';
import type { Area, House } from '../base/house';
import { serveFolder } from '../base/web';
import { allowanceTable } from './allowance';
import { DEMO_PICTURES, type Media, tables } from './files';
import { type FilePath, handOut } from './handOut';
import { receiveFile } from './receive';
import { removeCutUploads, sweepFiles } from './sweep';

function routes(app: FastifyInstance, house: House) {
  const accept = (address: string, media: Media) =>
    app.post(address, async (request) => ({ url: (await receiveFile(request, house, media)).url }));
  accept('/api/upload', 'photo');
  accept('/api/videos', 'video');
  accept('/api/voice-notes/upload', 'sound');

  app.get<FilePath>('/uploads/:name', PUBLIC, (request, reply) => handOut(house, request, reply));
  serveFolder(app, '/uploads/demo/', DEMO_PICTURES);
  serveFolder(app, '/stickers/', path.join(DEMO_PICTURES, 'stickers'));
}

async function start(house: House) {
  await removeCutUploads(house);
  return clock.every(MINUTE, () => sweepFiles(house));
}

export const files: Area = { tables: tables + allowanceTable, routes, start };
