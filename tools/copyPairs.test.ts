import { expect, test } from 'vitest';
import { generatedFile, heldFile } from './copyPairs';

test('the texts of the code are gathered', () => {
  expect(heldFile(), 'run `npm run texts`').toBe(generatedFile());
});
