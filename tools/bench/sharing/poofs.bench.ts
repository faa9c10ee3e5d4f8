/*
 * Times the photo screen of the camera with a generated 12-megapixel picture: first each change of
 * look, then the frames while a text is dragged. The picture comes in through the file chooser, so
 * its handler has to be in place before the camera opens. Looks are changed one at a time on the
 * same image element, and the text is added only after the last of them.
 */
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { button } from '../../../tests/app';
import { fingersOn, openCamera } from '../../../tests/poofs/poofs';
import { frameFigure, inBrowser } from '../inBrowser';
import { percentile } from '../percentile';

const LOOKS = ['Warm', 'Cool', 'Chrome', 'Fade', 'Instant', 'Mono', 'Noir'];

/** From the tap on a look's thumbnail until the photo stands in it, ready to be posted. */
const changeOfLook = (page: Page, look: string): Promise<number> =>
  button(page, look).evaluate(async (thumbnail: HTMLElement) => {
    const photo = document.querySelector<HTMLImageElement>('[role=dialog] img')!;
    const start = performance.now();
    thumbnail.click();
    // The listener may come after the click: load is sent in a later task, never in the middle of
    // this one. A look that gave the image no new source would leave this waiting.
    await new Promise((loaded) => photo.addEventListener('load', loaded, { once: true }));
    await new Promise(requestAnimationFrame);
    return performance.now() - start;
  });

async function draggingFrames(page: Page): Promise<string> {
  await button(page, 'Text').click();
  await page.getByLabel('Text on the photo').fill('Round and round');
  await button(page, 'Done').click();
  const fingers = await fingersOn(page);
  await fingers.press([195, 422]);
  let figure: string | undefined;
  // Not awaited, so that the finger moves while the frames are counted. The answer, once in
  // figure, ends the loop below.
  frameFigure(page, 4).then((frames) => {
    figure = frames;
  });
  // The finger goes round an ellipse about the point where it was pressed, starting at [195, 622].
  // Steps of 0.1 make about 63 moves a round. Awaiting each move also lets the frame count arrive.
  for (let turn = 0; !figure; turn += 0.1)
    await fingers.move([195 + 90 * Math.sin(turn), 422 + 200 * Math.cos(turn)]);
  return figure;
}

export default () =>
  inBrowser('maya_rose', async (page) => {
    const noise = { type: 'gaussian', mean: 128, sigma: 12 } as const;
    const buffer = await sharp({
      create: { width: 3000, height: 4000, channels: 3, background: 'grey', noise },
    })
      .jpeg()
      .toBuffer();
    // Without a live camera the device's own is asked, which here answers with twelve megapixels.
    await page.addInitScript('navigator.mediaDevices.getUserMedia = () => Promise.reject(new Error())');
    page.on('filechooser', (chooser) =>
      chooser.setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer }),
    );
    await page.goto('/');
    await button(page, 'Skip tour').click();
    await openCamera(page);
    await button(page, 'More tools').click();
    await button(page, 'Filter').click();
    // A trial click waits until the button could be clicked but does not click it, so no look is
    // timed before the photo can be posted.
    await button(page, /Poof it/).click({ trial: true });

    const times: number[] = [];
    for (const look of LOOKS) times.push(await changeOfLook(page, look));
    return [
      {
        what: 'a change of look on a 12-megapixel photo, median',
        figure: percentile(times, 0.5),
        aim: '400 ms',
      },
      { what: 'frames while a text is dragged', figure: await draggingFrames(page), aim: 'p95 17 ms' },
    ];
  });
