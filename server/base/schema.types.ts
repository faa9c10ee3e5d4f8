import { z } from 'zod';
import { schemaOf } from './schema';

// Held by the compiler alone: each line marked as an error must be one.

interface Clip {
  url: string;
  width?: number;
}
interface Note {
  text: string;
  mood?: 'glad' | 'sad';
  clips?: Clip[];
}
type Move = { kind: 'go'; to: number; fast?: boolean } | { kind: 'rest'; fast?: boolean };

const clip = z.object({ url: z.string().max(9), width: z.number().default(1) });
const note = z.object({ text: z.string().trim(), mood: z.enum(['glad', 'sad']).optional() });
const clips = z.array(clip).default([]);
const go = z.object({ kind: z.literal('go'), to: z.number(), fast: z.boolean().optional() });
const rest = z.object({ kind: z.literal('rest'), fast: z.boolean().optional() });

const whole = schemaOf<Note>()(note.extend({ clips }).refine(({ text }) => text !== ''));
export const read: { clips: { width: number }[] } = whole.parse({ text: 'a' });
schemaOf<Move>()(z.discriminatedUnion('kind', [go, rest]));
schemaOf<Note>()(note.extend({ clips }).transform(({ text }) => text));

// @ts-expect-error The schema forgets an optional field.
schemaOf<Note>()(note);
// @ts-expect-error One further down.
schemaOf<Note>()(note.extend({ clips: z.array(clip.omit({ width: true })).optional() }));
// @ts-expect-error Nobody sends the last one.
schemaOf<Note>()(note.extend({ clips, other: z.string().optional() }));
// @ts-expect-error The type allows more moods.
schemaOf<Note>()(note.extend({ clips, mood: z.literal('glad').optional() }));
// @ts-expect-error The type lets it be left out.
schemaOf<Note>()(note.extend({ clips: z.array(clip) }));
// @ts-expect-error One kind of move forgets what the other has.
schemaOf<Move>()(z.discriminatedUnion('kind', [go, rest.omit({ fast: true })]));
// @ts-expect-error A kind of move is missing.
schemaOf<Move>()(z.discriminatedUnion('kind', [go]));
