/*
 * Bundles the photo editing module for the browser, loads it into an empty page and times its
 * previews of a generated photo. Node makes the bundle, the JPEG and the list of edits; the page
 * runs the edits one after another and returns one time for each. The first time is reported by
 * itself, because it includes decoding the photo, and the others give the median and the slowest.
 */
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { build } from 'esbuild';
import sharp from 'sharp';
import { PREVIEW_DELAY_MS, UNEDITED } from '@/composer/editor/photoEdits';
import type { PhotoEditSpec } from '@/platform/zembNative/photoFraming';
import { launchOptions } from '../../browser.mjs';
import { quantile } from '../percentile';
import type { BenchRow } from '../run';

const root = join(import.meta.dirname, '../../..');

const CHANGES: Partial<PhotoEditSpec>[] = [
  { turns: 1 },
  { aspect: 1 },
  { scale: 2, panX: 0.4 },
  { effect: 'warm' },
  { effect: 'crisp' },
];

/** The editor's own work in the browser, from the call until its answer is a picture ready to show. */
export default async function measure(): Promise<BenchRow[]> {
  // The .web.ts ending comes first, so an import without an ending gets the browser's variant
  // where there is one. The exports land on a global called editing, which the page reads below,
  // and the bundle stays in memory.
  const bundle = await build({
    entryPoints: [join(root, 'src/platform/zembNative/photoEditing.ts')],
    resolveExtensions: ['.web.ts', '.ts'],
    bundle: true,
    globalName: 'editing',
    write: false,
  });
  // Noise gives the JPEG detail to decode; plain grey would shrink to a far smaller and easier
  // picture.
  const grain = { type: 'gaussian', mean: 128, sigma: 12 } as const;
  const photo = await sharp({
    create: { width: 4000, height: 3000, channels: 3, background: 'grey', noise: grain },
  })
    .jpeg()
    .toBuffer();

  const browser = await chromium.launch(launchOptions());
  const page = await browser.newPage();
  await page.addScriptTag({ content: bundle.outputFiles[0].text });
  // Sixteen edits: the untouched photo, then the five changes three times over. Each is laid over
  // UNEDITED, so changes do not add up. The median of the later 15 is the sorted time at index 7.
  const specs = [{}, ...CHANGES, ...CHANGES, ...CHANGES].map((change) => ({ ...UNEDITED, ...change }));
  const [first, ...later] = await page.evaluate(
    async ({ address, specs }) => {
      const { editing } = globalThis as unknown as {
        editing: { editPhoto(uri: string, spec: object, isPreview: boolean): Promise<string> };
      };
      // Fetched once and outside the clock, so all edits share one address.
      const uri = URL.createObjectURL(await (await fetch(address)).blob());
      const times: number[] = [];
      for (const spec of specs) {
        const start = performance.now();
        const preview = new Image();
        preview.src = await editing.editPhoto(uri, spec, true);
        await preview.decode();
        times.push(performance.now() - start);
      }
      return times;
    },
    { address: `data:image/jpeg;base64,${photo.toString('base64')}`, specs },
  );
  await browser.close();

  const [median, slowest] = [quantile(later, 0.5), Math.max(...later)].map(Math.round);
  return [
    {
      what: 'drawing the preview of a 12-megapixel photo after a change, median (slowest)',
      figure: `${median} ms (${slowest} ms)`,
      aim: '150 ms',
    },
    {
      what: `the same from the tap, with the ${PREVIEW_DELAY_MS} ms that the editor waits for a further one`,
      figure: `${PREVIEW_DELAY_MS + median} ms`,
      aim: '',
    },
    { what: 'its first preview, which decodes the photo', figure: `${Math.round(first)} ms`, aim: '' },
  ];
}
