/*
 * Checks the colours, sizes, JPEG fallback and releasing of bitmaps without decoding a real
 * picture. Each fake bitmap records its draws in `drawings` and counts itself in `unreleased`
 * until it is released, while `fileSize` decides how long a JPEG comes out. A test that decodes
 * calls photoOf first.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { Bitmap, Drawing } from '@/platform/imaging/imagingTypes';
import { recolor } from '@/platform/imaging/pixels';
import { UPLOAD_LIMIT } from '../boof';
import {
  encodePoofCanvas,
  openPoofPhoto,
  poofFilters,
  renderPoofFilterPreviews,
  renderPoofPhoto,
} from './looks';

/**
 * vi.mock is moved above the imports, so the function its factory uses has to be hoisted as well.
 */
const decodePicture = vi.hoisted(() => vi.fn());
vi.mock('@/platform/imaging/imaging', () => ({ decodePicture }));

let drawings: Drawing[];
let unreleased: number;
let fileSize: (width: number, quality: number) => number;

function bitmap(width: number, height: number): Bitmap {
  unreleased += 1;
  return {
    width,
    height,
    draw(drawing) {
      drawings.push(drawing);
      // The result is counted like any other bitmap, so one forgotten at any stage shows in
      // `unreleased`.
      return bitmap(drawing.width, drawing.height);
    },
    jpeg: async (quality) => new Uint8Array(fileSize(width, quality)),
    jpegUrl: () => `${width}x${height}`,
    release() {
      unreleased -= 1;
    },
  };
}

const photoOf = (width: number, height: number) => decodePicture.mockResolvedValue(bitmap(width, height));
const sizes = () => drawings.map(({ width, height }) => `${width}x${height}`);

beforeEach(() => {
  drawings = [];
  unreleased = 0;
  fileSize = () => 1;
});

it.each([
  ['Warm', [216, 100, 45]],
  ['Mono', [118, 118, 118]],
  ['Noir', [113, 113, 113]],
  ['Fade', [176, 120, 92]],
  ['no such look, which is the first', [206, 98, 45]],
])('turns a brown pixel by %s', async (name, expected) => {
  // An unknown name gives -1, which finds no look, and the first one is used.
  const look = poofFilters.findIndex(({ label }) => label === name);
  await renderPoofPhoto(bitmap(1440, 1080), look);
  const pixel = Uint8ClampedArray.of(200, 100, 50, 255);
  recolor(pixel, drawings[0].colors!);
  // A precision of -0.5 allows a difference of up to about 1.6 per channel.
  expect([...pixel.slice(0, 3)]).toEqual(expected.map((value) => expect.closeTo(value, -0.5)));
});

it('draws every look from one sharpened copy at the size of a screen, and holds nothing else', async () => {
  photoOf(4000, 3000);
  const photo = await openPoofPhoto('photo');
  expect([await renderPoofPhoto(photo, 1), await renderPoofPhoto(photo, 2)]).toEqual(
    Array(2).fill('1440x1080'),
  );
  expect(drawings.map(({ sharpening }) => sharpening)).toEqual([0.1, undefined, undefined]);
  expect(await renderPoofFilterPreviews(photo)).toEqual(Array(12).fill('120x90'));
  // The one left is the opened photo, which its caller releases.
  expect(unreleased).toBe(1);
});

it('gives up quality before size, and answers the size of the JPEG', async () => {
  photoOf(1080, 2400);
  // The first size is 1053x2340 and fails at every quality. At 863 wide, 86 and 78 fail too, and
  // 68 is the first that fits.
  fileSize = (width, quality) => (width < 1000 && quality <= 68 ? quality : UPLOAD_LIMIT);
  const { bytes, ...size } = await encodePoofCanvas(new Uint8Array());
  expect([bytes.length, size]).toEqual([68, { width: 863, height: 1918 }]);
});

it('fails after four sizes, with everything released', async () => {
  photoOf(1080, 1920);
  fileSize = () => UPLOAD_LIMIT;
  await expect(encodePoofCanvas(new Uint8Array())).rejects.toThrow('within the upload limit');
  expect([sizes(), unreleased]).toEqual([['1080x1920', '885x1573', '725x1289', '594x1056'], 0]);
});
