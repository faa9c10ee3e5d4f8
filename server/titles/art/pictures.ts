/*
 * Turns a short name and a width into a picture: poster, backdrop, still, face or logo. The name
 * is split at its dash, the matching branch builds SVG markup from plain shapes, and sharp
 * rasterises it; a poster also gets its title laid over the scene. The seeds come from the ids in
 * the name, so a name leads to the same drawing again. A name that fits nothing gives undefined,
 * which passes through to the caller of `drawPicture`.
 */
import path from 'node:path';
import sharp, { type Sharp } from 'sharp';
import { type InventedTitle, inventedTitle } from '../invented';
import { portrait, strangerNumber } from './portrait';
import { drawScene, NEARBY } from './scenes';
import { circle, line, path as outline, rect, repeat, svg } from './svg';

const FONTS = path.resolve('assets/fonts');
const SERIF = { file: 'thmanyahserifdisplay-Bold.otf', family: 'Zemb thmanyahserifdisplay-Bold Bold' };
const SANS = { file: 'thmanyahsans-Bold.otf', family: 'Zemb thmanyahsans-Bold Bold' };
const LIGHT_GENRES = ['Action', 'Animation', 'Comedy', 'Science Fiction'];

const LOGOS = [
  ['#f59e0b', circle(32, 32, 14, '#fff') + circle(39, 26, 11, '#f59e0b')],
  ['#7c2d92', line('M12 42q10 -16 20 -4t20 -2M44 14v12m-6 -6h12', '#fff', 4)],
  [
    '#4338ca',
    circle(32, 32, 17, '#fff') +
      repeat(4, (hole) => circle(25 + (hole % 2) * 14, hole < 2 ? 25 : 39, 4, '#4338ca')),
  ],
  ['#0e7490', outline('M31 12v26H15zM35 20l13 18H35zM14 42h36l-6 8H20z', '#fff')],
  ['#15803d', line('M14 30a22 22 0 0 1 36 0M22 37a12 12 0 0 1 20 0', '#fff', 4) + circle(32, 45, 4, '#fff')],
];

/** The screen of 72 dots an inch, at which a point of a drawing is a pixel. */
const DPI = 72;

/**
 * Scaling goes through the density, so shapes are rasterised at their final size and stay sharp: a
 * face 200 wide asked for at 500 is read at 180 dots an inch.
 */
const rendered = (drawing: string, scale = 1) => sharp(Buffer.from(drawing), { density: DPI * scale });

/**
 * The look depends on the title alone, the seed also on the picture: title 201 draws its poster
 * with 201000, its backdrop with 201001 and episode 103 with 201103.
 */
const shot = ({ id, scene }: InventedTitle, seed: number, width: number, height: number) =>
  rendered(drawScene({ scene, look: Number(id) * 7, seed: Number(id) * 1000 + seed, width, height }));

/** The name is set in a font of the app, so a poster looks the same on every machine. */
async function poster(title: InventedTitle, width: number): Promise<Sharp> {
  const height = Math.round(width * 1.5);
  // The serif has no Arabic letters.
  const isSans = LIGHT_GENRES.includes(title.genres[0].name) || /\p{Script=Arabic}/u.test(title.title);
  const { file, family } = isSans ? SANS : SERIF;
  const { data, info } = await sharp({
    text: {
      text: `<span foreground="#fff8ea" line_height="0.85">${title.title.replaceAll('&', '&amp;')}</span>`,
      font: `${family} ${Math.round(width * (title.title.length > 17 ? 0.095 : 0.12))}`,
      fontfile: path.join(FONTS, file),
      width: Math.round(width * 0.8),
      align: 'centre',
      rgba: true,
    },
  })
    .png()
    .toBuffer({ resolveWithObject: true });
  const left = Math.round((width - info.width) / 2);
  // The middle of the name sits at 85.5% of the height, however many lines it takes. `composite`
  // accepts whole pixels only, hence the rounding.
  const top = Math.round(height * 0.855 - info.height / 2);
  return shot(title, 0, width, height).composite([{ input: data, left, top }]);
}

/** "201" is a poster, "201-0" its backdrop, "201-103" an episode's still; then "actor-12" and "service-3". */
async function pictureNamed(name: string, width: number): Promise<Sharp | undefined> {
  const [subject, detail] = name.split('-');
  // Without a dash this is NaN, so a poster is told by the missing `detail` and not by the number.
  const number = Number(detail);
  if (subject === 'actor') return rendered(portrait(strangerNumber(number)), width / 200);
  if (subject === 'service') {
    const logo = LOGOS[number];
    return logo && rendered(svg(64, 64, rect(0, 0, 64, 64, logo[0]) + logo[1]), width / 64);
  }
  const title = inventedTitle(subject);
  if (!title) return undefined;
  if (detail === undefined) return poster(title, width);
  if (number === 0) return shot({ ...title, scene: NEARBY[title.scene] }, 1, width, Math.round(width * 0.75));
  const isEpisode = title.episodes.some(({ id }) => id === number);
  return isEpisode ? shot(title, number, width, Math.round((width * 9) / 16)) : undefined;
}

/** A picture of the invented catalogue, as the bytes of a WebP file. */
export async function drawPicture(name: string, width: number): Promise<Buffer | undefined> {
  return (await pictureNamed(name, width))?.webp({ quality: 82, effort: 2, smartSubsample: true }).toBuffer();
}
