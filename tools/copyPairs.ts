// npm run texts: lists every text that stands in the code with its Arabic beside it, `copy('Yes', 'إيه')`, so that
// a published design can replace it like the looked-up ones.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { parse } from '@babel/parser';
import type { CopyLine } from '../src/design/catalog/entries';

const src = fileURLToPath(new URL('../src', import.meta.url));
const generated = join(src, 'design/catalog/pairs.generated.ts');
const ARABIC = /[\u0600-\u06FF]/;

type Node = { type: string } & Record<string, unknown>;
const isNode = (value: unknown): value is Node => typeof (value as Node | null)?.type === 'string';

/** A literal text, or undefined: texts with values in them have no key of their own. */
function literal(node?: Node): string | undefined {
  if (node?.type === 'StringLiteral') return node.value as string;
  const parts = node?.type === 'TemplateLiteral' ? (node.quasis as { value: { cooked: string } }[]) : [];
  return parts.length === 1 ? parts[0].value.cooked : undefined;
}

/** English with its Arabic, wherever the two stand side by side: in a call or in a list. */
function collect(node: Node, found: (english: string, arabic: string) => void): void {
  const beside =
    node.type === 'CallExpression' ? node.arguments : node.type === 'ArrayExpression' ? node.elements : [];
  const texts = (beside as Node[]).map((each) => (isNode(each) ? literal(each) : undefined));
  const [english, arabic] = texts;
  if (texts.length === 2 && english && arabic && !ARABIC.test(english) && ARABIC.test(arabic))
    found(english, arabic);
  for (const value of Object.values(node)) {
    for (const child of Array.isArray(value) ? value : [value]) if (isNode(child)) collect(child, found);
  }
}

export function copyPairs(): CopyLine[] {
  const pairs = new Map<string, [arabic: string, ...views: string[]]>();
  for (const name of readdirSync(src, { recursive: true, encoding: 'utf8' }).sort()) {
    if (!/\.tsx?$/.test(name) || /\.test\.tsx?$/.test(name) || name.startsWith('design/catalog/')) continue;
    const code = readFileSync(join(src, name), 'utf8');
    if (!ARABIC.test(code)) continue;
    const view = relative('.', name).replace(/\.tsx?$/, '');
    const plugins = name.endsWith('x') ? (['jsx', 'typescript'] as const) : (['typescript'] as const);
    const { program } = parse(code, { sourceType: 'module', plugins: [...plugins] });
    collect(program as unknown as Node, (english, arabic) => {
      const held = pairs.get(english) ?? [arabic];
      if (!held.includes(view, 1)) held.push(view);
      pairs.set(english, held);
    });
  }
  return [...pairs]
    .map(([english, [arabic, ...views]]) => [english, arabic, ...views] as CopyLine)
    .sort(([one], [other]) => (one < other ? -1 : 1));
}

export const generatedFile = (): string =>
  [
    '// Made by `npm run texts` from the pairs in the code. Do not edit.',
    "import type { CopyLine } from './entries';",
    '',
    'export const pairs: readonly CopyLine[] = [',
    ...copyPairs().map((line) => `  ${JSON.stringify(line)},`),
    '];',
    '',
  ].join('\n');

export const heldFile = (): string => readFileSync(generated, 'utf8');

if (process.argv[1] === fileURLToPath(import.meta.url)) writeFileSync(generated, generatedFile());
