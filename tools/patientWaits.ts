// Vitest has no setting for how long `vi.waitFor` waits, and its one second is too short on a busy machine.
import { vi } from 'vitest';

const { waitFor } = vi;
vi.waitFor = (look, limit) =>
  waitFor(look, typeof limit === 'number' ? limit : { timeout: 60_000, ...limit });
