/*
 * Draws the logos of the teams as PNG images. When the module loads, each team's colours go
 * through shield or ball, and the resulting SVG shapes are kept in LOGOS under a file name. A
 * request picks its entry there, and sharp renders it.
 */
import type { FastifyInstance } from 'fastify';
import sharp from 'sharp';
import { teamSlug } from '@/profile/profile';
import { networkOf, PUBLIC } from '../base/gate';
import { notFound } from '../base/refusal';
import { drawInTurn } from '../files/drawing';

type Colours = [ground: string, mark: string];

/** The teams that a profile can support. All are made up. */
const SOCCER: Record<string, Colours> = {
  'Najd Falcons': ['#1D4ED8', '#FFFFFF'],
  'Red Sea United': ['#DC2626', '#FDE68A'],
  'Atlético Sur': ['#F59E0B', '#1F2937'],
  'Oasis Rovers': ['#15803D', '#FFFFFF'],
  'Harbour Town': ['#0E7490', '#FDE047'],
  'Club 1905': ['#581C87', '#F5D0FE'],
};
const BASKETBALL: Record<string, Colours> = {
  'Bay Comets': ['#EA580C', '#1E1B4B'],
  'Canyon Foxes': ['#BE123C', '#FFE4E6'],
  'Lakeside Owls': ['#4338CA', '#FDE047'],
  'Summit Bears': ['#047857', '#ECFDF5'],
};

export const TEAMS = { soccer: Object.keys(SOCCER), nba: Object.keys(BASKETBALL) };

/**
 * Both drawings are laid out for the 72 by 72 canvas that the route sets. The ball, with radius 32
 * and half its stroke of 4, spans 2 to 70; a larger shape would be cut off.
 */
const shield = ([ground, mark]: Colours) => `
  <path d="M36 4 64 12v24c0 16-12 27-28 33C20 63 8 52 8 36V12z" fill="${ground}" stroke="#fff" stroke-width="4"/>
  <path d="m36 18 5 11 12 1-9 8 3 12-11-6-11 6 3-12-9-8 12-1z" fill="${mark}"/>`;

const ball = ([ground, mark]: Colours) => `
  <circle cx="36" cy="36" r="32" fill="${ground}" stroke="#fff" stroke-width="4"/>
  <path d="M36 6v60M6 36h60M15 15q20 21 0 42M57 15q-20 21 0 42" fill="none" stroke="${mark}" stroke-width="3.5"/>`;

/**
 * Both sports share one set of file names. If two teams came to the same slug, the later one would
 * replace the earlier in LOGOS.
 */
const logosOf = (teams: Record<string, Colours>, draw: (colours: Colours) => string) =>
  Object.entries(teams).map(([name, colours]) => [`${teamSlug(name)}.png`, draw(colours)] as const);

const LOGOS = new Map<string, string>([...logosOf(SOCCER, shield), ...logosOf(BASKETBALL, ball)]);

export function routes(app: FastifyInstance) {
  app.get<{ Params: { file: string } }>('/teams/:file', PUBLIC, async (request, reply) => {
    const drawing = LOGOS.get(request.params.file);
    if (!drawing) throw notFound('This team has no logo.');
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="72" height="72">${drawing}</svg>`;
    // The image is rendered anew for each request and not kept here. Clients may reuse it for
    // 86400 seconds, so changed colours can take a day to show.
    const logo = await drawInTurn(networkOf(request.ip), () => sharp(Buffer.from(svg)).png().toBuffer());
    return reply.type('image/png').header('cache-control', 'max-age=86400').send(logo);
  });
}
