import { expect, it, vi } from 'vitest';
import { locationAllowed } from './location.web';

it('follows the permission through one status, for the browser frees none', async () => {
  const status = { state: 'prompt' };
  const query = vi.fn(async () => status);
  vi.stubGlobal('navigator', { permissions: { query } });
  expect(await locationAllowed()).toBe(false);
  status.state = 'granted';
  expect(await locationAllowed()).toBe(true);
  expect(query).toHaveBeenCalledOnce();
});
