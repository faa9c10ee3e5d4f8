import type { z } from 'zod';
import type { SettingsCommand } from '@/settings/accountSettings';
import type { House } from '../base/house';
import type { Attempt } from '../base/once';
import { read } from '../base/refusal';
import type { SchemaOf } from '../base/schema';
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

type FieldsOf<Name, Each = SettingsCommand> = Each extends { action: infer Names }
  ? Name extends Names
    ? Omit<Each, 'action'>
    : never
  : never;

/** A command that runs only once all of its fields are right. */
export const command =
  <Name extends SettingsCommand['action']>() =>
  <Schema extends z.ZodType>(
    schema: SchemaOf<FieldsOf<Name>, Schema>,
    run: (asker: Asker, fields: z.output<Schema>) => Promise<unknown>,
  ): Command =>
  (asker, body) =>
    run(asker, read(schema, body));
