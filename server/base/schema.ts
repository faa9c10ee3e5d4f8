import type { z } from 'zod';

/** Fields, at any depth, that only one side names. Of a union each kind is held against those that take it. */
type Forgotten<Sent, Taken> = unknown extends Taken
  ? never
  : Sent extends readonly (infer One)[]
    ? Taken extends readonly (infer Other)[]
      ? Forgotten<One, Other>
      : never
    : Sent extends object
      ? Taken extends object
        ? Sent extends Taken
          ?
              | Exclude<keyof Sent, keyof Taken>
              | Exclude<keyof Taken, keyof Sent>
              | { [Name in keyof Sent & keyof Taken]: Forgotten<Sent[Name], Taken[Name]> }[keyof Sent &
                  keyof Taken]
          : never
        : never
      : never;

type Fault<Sent, Taken> = [Sent] extends [Taken]
  ? [Forgotten<Sent, Taken>] extends [never]
    ? unknown
    : { forgotten: Forgotten<Sent, Taken> }
  : { refused: Sent };

/** `Schema` where it fits what is `Sent`; else nothing fits. */
export type SchemaOf<Sent, Schema extends z.ZodType> = Schema & Fault<Sent, z.input<Schema>>;

/**
 * The schema for what the app sends as `Sent`, a type that stands beside the module that sends it. It compiles only if
 * both name the same fields, optional ones too, and it takes whatever the type allows: a schema drops in silence what
 * it does not name. For what only earlier versions send, `extend` the answer.
 */
export const schemaOf =
  <Sent>() =>
  <Schema extends z.ZodType>(schema: SchemaOf<Sent, Schema>): Schema =>
    schema;
