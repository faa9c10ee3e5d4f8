/*
 * Checks how the browser's permission state becomes yes or no, against a stubbed navigator.
 */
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

it('counts as allowed once it was, also where the browser goes on to say that it would ask', async () => {
  const status = { state: 'prompt' };
  const getCurrentPosition = (found: (at: object) => void) => found({ coords: {} });
  vi.stubGlobal('navigator', {
    permissions: { query: async () => status },
    geolocation: { getCurrentPosition },
  });
  // The module keeps the status object of the first test; imported afresh, it queries the new
  // stub.
  vi.resetModules();
  const anew = await import('./location.web');
  expect(await anew.askForLocation()).toBe(true);
  expect(await anew.locationAllowed()).toBe(true);
  // A plain denial outweighs the remembered success, which counts only while the state is
  // "prompt".
  status.state = 'denied';
  expect(await anew.locationAllowed()).toBe(false);
});
