import type { InValue } from '@libsql/client';

/** A piece of SQL with its values apart. Only this module makes one, so nothing from outside can pass for it. */
class Sql {
  readonly #text: string;

  constructor(
    text: string,
    readonly args: InValue[],
  ) {
    this.#text = text;
  }

  get text() {
    return this.#text;
  }
}

export type { Sql };

type Value = Sql | InValue | undefined;

function bound(value: Exclude<Value, Sql>): InValue {
  if (value === undefined || value === null) return null;
  if (value instanceof Date) return value.toISOString();
  if (typeof value !== 'object' || value instanceof Uint8Array || value instanceof ArrayBuffer) return value;
  throw new TypeError('A list or a record is no value for the database.');
}

/** Values are bound, never written into the text. Pieces may stand inside one another. */
export function sql(strings: TemplateStringsArray, ...values: Value[]): Sql {
  const args: InValue[] = [];
  let text = strings[0];
  values.forEach((value, index) => {
    if (value instanceof Sql) {
      text += value.text;
      args.push(...value.args);
    } else {
      text += '?';
      args.push(bound(value));
    }
    text += strings[index + 1];
  });
  return new Sql(text, args);
}

/** `IN (…)` for any number of values, as one bound argument. */
export const anyOf = (values: readonly (string | number)[]) =>
  sql`(SELECT value FROM json_each(${JSON.stringify(values)}))`;

/** A condition in what the database writes as JSON, where it would else be 1 or 0. */
export const truth = (condition: Sql) => sql`json(iif(${condition}, 'true', 'false'))`;

/** The name of a table or column that is only known while running. */
export const named = (name: string) => new Sql(`"${name.replaceAll('"', '""')}"`, []);

/** Pieces with commas between them. */
export const listOf = (pieces: Sql[]) =>
  new Sql(
    pieces.map(({ text }) => text).join(', '),
    pieces.flatMap(({ args }) => args),
  );
