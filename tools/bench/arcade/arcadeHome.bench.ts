/*
 * Measures the frame times of the arcade's home at full speed and with the CPU slowed 4×, after
 * skipping the intro and waiting for a running game to appear.
 */
import { frameFigure, inBrowser } from '../inBrowser';

const SECONDS = 10;

export default () =>
  inBrowser('layla_n', async (page) => {
    await page.goto('/arcade');
    await page.getByRole('button', { name: 'Skip' }).click();
    await page.getByText('your turn').waitFor();
    return [
      {
        what: `The arcade's home with its moving backdrop: frame, over ${SECONDS} s`,
        figure: await frameFigure(page, SECONDS),
        aim: 'p95 17 ms',
      },
      {
        what: 'The same with the CPU slowed 4×',
        figure: await frameFigure(page, SECONDS, 4),
        aim: 'p95 17 ms',
      },
    ];
  });
