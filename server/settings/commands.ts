import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { House } from '../base/house';
import { read } from '../base/refusal';
import type { Viewer } from '../base/viewer';
import { changePhoto } from '../profiles/photos';

/** Reads its own fields from the body. */
type Command = (house: House, viewer: Viewer, body: unknown) => Promise<unknown>;

const COMMANDS: Record<string, Command> = {
  avatar: changePhoto,
  cover: changePhoto,
};

const command = z.object({ action: z.enum(Object.keys(COMMANDS)) });

export function commandRoutes(app: FastifyInstance, house: House) {
  app.post('/api/mobile/settings', async ({ viewer, body }) => {
    await COMMANDS[read(command, body).action](house, viewer, body);
    return { ok: true };
  });
}
