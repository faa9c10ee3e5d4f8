import { expect, test } from 'vitest';
import { loadInTurn } from './inTurn.web';
import { retryPictures } from './missing';

/** What the browser is asked for, in that order. */
const asked: string[] = [];

function draw(address: string) {
  const image = Object.assign(new EventTarget(), { removeAttribute() {} });
  Object.defineProperty(image, 'src', { set: (src: string) => asked.push(src) });
  const leave = loadInTurn(image as unknown as HTMLImageElement, address);
  return { leave, hears: (event: 'load' | 'error') => image.dispatchEvent(new Event(event)) };
}

test('photos come two at a time, each at once wherever it stands, and those that hang hold up no others', () => {
  const [first, , third] = [...'abcde'].map(draw);
  // As the post of each is opened over the timeline.
  for (const address of 'bc') draw(address);
  expect(asked.splice(0).join('')).toBe('abb');
  first.hears('load');
  expect(asked.splice(0).join('')).toBe('cc');
  third.leave();
  expect(asked.splice(0).join('')).toBe('d');
  retryPictures();
  expect(asked.splice(0).join('')).toBe('e');
  draw('a');
  draw('f').leave();
  for (const address of 'gh') draw(address);
  expect(asked.splice(0).join('')).toBe('afg');
});
