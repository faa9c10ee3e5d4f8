import { blend, circle, path, rect, repeat, ridge, svg } from '../../../server/titles/art/svg';
import { chance } from '../../../server/titles/chance';

const [WIDTH, HEIGHT] = [1000, 750];

/**
 * Hills under a low sun, calm in the middle, where a profile's name stands. The sky begins in a middle tone, on which
 * both inks of the wordmark read. Top and foot of the sky, then the hills from back to front.
 */
const COLORS: Record<string, string[]> = {
  layla_n: ['#3f86b8', '#f3c9a5', '#5b8fa8', '#376d86', '#1f4a60'],
  sami_waves: ['#2f8f9d', '#c9ecdf', '#3aa0a0', '#22757c', '#124e57'],
  noura_k: ['#9a74b8', '#f6c1c0', '#95669f', '#6c4880', '#432c57'],
  tariq_b: ['#5f8f6a', '#e9e2ae', '#6d9a5f', '#467446', '#284c32'],
  maya_rose: ['#c26a86', '#fbd3b4', '#c06a77', '#8f4560', '#582a45'],
  yousef_q: ['#b37a45', '#f7dfae', '#b9814d', '#875632', '#533320'],
  clara_mint: ['#4b9683', '#e3f0cd', '#5aa58a', '#347763', '#1d4d42'],
  jonas_reed: ['#6d86a8', '#dfe3e6', '#7489a3', '#4d627d', '#2c3c53'],
  rami_new: ['#7f8a4e', '#f1e3b0', '#8d9653', '#626c38', '#3c4423'],
  zemb_house: ['#cf5f4a', '#fbd09a', '#c95f48', '#963f38', '#5c2729'],
  dana_shut: ['#7b7fc0', '#e6d3ec', '#7e7bb8', '#55548d', '#333459'],
  reem_sings: ['#b765a8', '#fbcdd0', '#b0609c', '#7f4077', '#4e274d'],
  abu_salem: ['#8a8577', '#e8dfca', '#918a78', '#666053', '#3d3932'],
  faisal_m: ['#4a8fcb', '#f5e6b8', '#6a9a78', '#46745a', '#284a3c'],
  lina_park: ['#d0705f', '#f9dcc7', '#6f8f9c', '#4a6674', '#2b404c'],
};

function hills([top, foot, ...layers]: string[], seed: number): string {
  const random = chance(seed);
  const [sky, skyFill] = blend([top, top, foot, foot]);
  const sun = { x: WIDTH * (seed % 2 ? 0.8 : 0.2), y: HEIGHT * 0.44 };
  return svg(
    WIDTH,
    HEIGHT,
    rect(0, 0, WIDTH, HEIGHT, skyFill) +
      repeat(2, (ring) => circle(sun.x, sun.y, ring ? 44 : 84, '#fff6dc', `opacity="${ring ? 1 : 0.25}"`)) +
      layers
        .map((fill, row) =>
          path(ridge(WIDTH, HEIGHT, HEIGHT * (0.5 + row * 0.15), 90 - row * 20, random), fill),
        )
        .join(''),
    sky,
  );
}

export const PROFILE_COVERS = Object.fromEntries(
  Object.entries(COLORS).map(([username, colors], index) => [`covers/${username}`, hills(colors, index + 1)]),
);
