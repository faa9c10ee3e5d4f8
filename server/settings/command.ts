import type { z } from 'zod';
import type { House } from '../base/house';
import type { Attempt } from '../base/once';
import { read } from '../base/refusal';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';

export interface Asker {
  house: House;
  store: Store;
  viewer: Viewer;
  /** Of the sign-in that asks. */
  sessionToken?: string;
  /** For what may come twice. */
  attempt: Attempt;
}

export type Command = (asker: Asker, body: unknown) => Promise<unknown>;

/** A command that runs only once all of its fields are right. */
export const command =
  <Schema extends z.ZodType>(
    schema: Schema,
    run: (asker: Asker, fields: z.output<Schema>) => Promise<unknown>,
  ): Command =>
  (asker, body) =>
    run(asker, read(schema, body));
