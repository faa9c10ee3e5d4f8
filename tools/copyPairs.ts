// npm run texts: lists every text that stands in the code with its Arabic beside it, `copy('Yes', 'إيه')`, so that
// a published design can replace it like the looked-up ones.
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, sep } from 'node:path';
import { fileURLToPath } from 'node:url';
import { parse } from '@babel/parser';
import type { CopyLine } from '../src/design/catalog/entries';

const src = fileURLToPath(new URL('../src', import.meta.url));
const ARABIC = /[\u0600-\u06FF]/;

type Node = { type: string } & Record<string, unknown>;
const isNode = (value: unknown): value is Node => typeof (value as Node | null)?.type === 'string';

function literal(node: Node | null): string | undefined {
  if (node?.type === 'StringLiteral') return node.value as string;
  if (node?.type === 'JSXText')
    return (node.value as string).replace(/^\s*\n\s*|\s*\n\s*$/g, '').replace(/\s*\n\s*/g, ' ');
  const parts = node?.type === 'TemplateLiteral' ? (node.quasis as { value: { cooked: string } }[]) : [];
  return parts.length === 1 ? parts[0].value.cooked : undefined;
}

interface Found {
  /** English with its Arabic, wherever the two stand side by side: in a call or in a list. */
  pair(english: string, arabic: string): void;
  alone(text: string): void;
  fault(node: Node, what: string): void;
}

/** Stands in a text for what is written into it while the app runs. */
const MADE = '{…}';

/** The texts that an expression may come out as: `n === 1 ? '{n} win' : '{n} wins'`, `counted(n, 'فوز', …)`. */
function texts(node: Node | null): string[] {
  if (node?.type === 'ConditionalExpression')
    return [...texts(node.consequent as Node), ...texts(node.alternate as Node)];
  if (node?.type === 'CallExpression' && (node.callee as { name?: string }).name === 'counted')
    return (node.arguments as Node[]).flatMap(texts);
  if (node?.type === 'TemplateLiteral')
    return [(node.quasis as { value: { cooked: string } }[]).map(({ value }) => value.cooked).join(MADE)];
  return [literal(node) || []].flat();
}

/** What is wrong with the values of a sentence. Written into it, they would leave it no key, and might turn its line. */
function faultOf(lines: string, values: Node | undefined): string | undefined {
  if (lines.includes(MADE))
    return `has values in \`$${MADE}\`. Write copy('Report {name}', 'بلّغ عن {name}', { name }).`;
  if (values?.type !== 'ObjectExpression') return;
  const given = (values.properties as Node[]).map(({ key }) => (key as Node | undefined)?.name);
  const missing = [...lines.matchAll(/\{(\w+)\}/g)].find(([, name]) => !given.includes(name));
  return missing && `lacks its value "${missing[1]}".`;
}

/** Whether the expression holds a pair, which then is noted. */
function notePair(node: Node, beside: Node[], found: Found): boolean {
  const [first, second, values, ...more] = beside;
  const english = texts(first).filter((text) => text && !ARABIC.test(text));
  const arabic = texts(second).filter((text) => ARABIC.test(text));
  if (english.length === 0 || arabic.length === 0 || more.length > 0 || literal(values)) return false;
  const fault = faultOf([...english, ...arabic].join('\n'), values);
  if (fault) found.fault(node, fault);
  // The last of its forms tells any number.
  const one = arabic.length === english.length ? undefined : arabic.at(-1);
  for (const [index, text] of english.entries()) found.pair(text, one ?? arabic[index]);
  return true;
}

function collect(node: Node, found: Found): void {
  const beside =
    (node.type === 'CallExpression' && node.arguments) || (node.type === 'ArrayExpression' && node.elements);
  const isPair = beside && notePair(node, beside as Node[], found);
  const text = literal(node);
  if (text) found.alone(text);
  for (const value of Object.values(node)) {
    if (typeof value !== 'object' || (isPair && value === beside)) continue;
    if (isNode(value)) collect(value, found);
    else if (Array.isArray(value)) for (const child of value) if (isNode(child)) collect(child, found);
  }
}

function programOf(path: string, code: string): Node {
  const plugins = path.endsWith('x') ? (['jsx', 'typescript'] as const) : (['typescript'] as const);
  try {
    return parse(code, { sourceType: 'module', plugins: [...plugins], attachComment: false })
      .program as unknown as Node;
  } catch (error) {
    throw new Error(`src/${path}: ${error}`);
  }
}

/** `loosePairs` are the pairs whose English also stands alone somewhere, and so may be looked up. */
export function gather(files: Iterable<[path: string, code: string]>) {
  const faults: string[] = [];
  const found = new Map<string, [arabic: string, ...views: string[]]>();
  const alone = new Set<string>();
  for (const [path, code] of files) {
    const view = path.replace(/\.tsx?$/, '');
    collect(programOf(path, code), {
      pair(english, arabic) {
        const held = found.get(english) ?? [arabic];
        if (!held.includes(view, 1)) held.push(view);
        found.set(english, held);
      },
      alone: (text) => alone.add(text),
      fault({ loc }, what) {
        faults.push(`src/${path}:${(loc as { start: { line: number } }).start.line}: this text ${what}`);
      },
    });
  }
  if (faults.length > 0) throw new Error(faults.join('\n'));
  const pairs = [...found]
    .map(([english, [arabic, ...views]]): CopyLine => [english, arabic, ...views])
    .sort(([one], [other]) => (one < other ? -1 : 1));
  const loosePairs = pairs
    .filter(([english]) => alone.has(english))
    .map(([english, arabic]): CopyLine => [english, arabic]);
  return { pairs, loosePairs };
}

const sources = () =>
  readdirSync(src, { recursive: true, encoding: 'utf8' })
    .map((name) => name.replaceAll(sep, '/'))
    .filter((name) => /(?<!\.test|\.d)\.tsx?$/.test(name) && !name.startsWith('design/catalog/'))
    .sort()
    .map((name): [string, string] => [name, readFileSync(join(src, name), 'utf8')]);

function write(name: string, lines: CopyLine[]) {
  const code = [
    '// Made by `npm run texts` from the pairs in the code. Do not edit.',
    "import type { CopyLine } from './entries';",
    '',
    `export const ${name}: readonly CopyLine[] = [`,
    ...lines.map((line) => `  ${JSON.stringify(line)},`),
    '];',
    '',
  ].join('\n');
  const file = join(src, `design/catalog/${name}.generated.ts`);
  // Checks and builds run side by side, and must never find half a file.
  if (!existsSync(file) || readFileSync(file, 'utf8') !== code) writeFileSync(file, code);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  try {
    for (const [name, lines] of Object.entries(gather(sources()))) write(name, lines);
  } catch (fault) {
    console.error((fault as Error).message);
    process.exitCode = 1;
  }
}
