/*
 * Checks that literal texts which views hand to a translated control or to `translated` have a
 * catalogue entry, so that a missing one fails a test. Source files are parsed into syntax trees
 * with Babel, not run. `collect` walks a tree, asks `lookedUp` at each node which parts are
 * translated, and `literals` reduces those parts to the strings they may come out as. The first
 * test tries this walk on a small view; the second runs it over src and compares the results with
 * `catalogEntry`.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { parse, parseExpression } from '@babel/parser';
import { expect, it } from 'vitest';
import { catalogEntry } from './index';

/**
 * Controls that look a property up in the catalogue: name yours here when it hands one to a translated `Text`.
 * `Text` itself looks up its children when `translate` is set.
 */
const LOOKED_UP: Record<string, string[]> = {
  Action: ['label'],
  MainButton: ['label'],
  Tap: ['label', 'hint', 'longPressLabel'],
  BarButton: ['label'],
  Field: ['aria-label', 'accessibilityLabel'],
  Cover: ['label', 'beside'],
};

/**
 * A loose view of Babel's nodes: just the type and position are spelled out, and other properties
 * are cast where they are read.
 */
type Node = { type: string; loc: { start: { line: number } } } & Record<string, unknown>;
type Literal = { text: string; line: number };

/**
 * Tells child nodes from the other values a node holds. Positions, names, numbers and null fail
 * here, which is what keeps the walk in `collect` inside the tree.
 */
const isNode = (value: unknown): value is Node =>
  typeof value === 'object' && value !== null && typeof (value as Node).type === 'string';

/** The text of a piece between tags as JSX makes it: lines trimmed where they break, and joined by blanks. */
const betweenTags = (value: string) =>
  value
    .split('\n')
    .map((line, index, lines) => {
      // Blanks before the first line and after the last belong to the text, since no line break
      // separates them from the tag or expression beside them. 'Hi ' on a single line keeps its
      // blank, while 'Four and' and 'five' on lines of their own lose their indentation and become
      // 'Four and five'.
      const begun = index === 0 ? line : line.trimStart();
      return index === lines.length - 1 ? begun : begun.trimEnd();
    })
    .filter((line) => line !== '')
    .join(' ');

/** The literals that an expression may come out as. What is computed elsewhere cannot be told from here. */
function literals(node: unknown): Literal[] {
  // A missing property or argument arrives as undefined, and a property written without a value as
  // null; both yield no literals.
  if (!isNode(node)) return [];
  // Empty text needs no entry. This drops the line breaks and indentation between tags, which
  // `betweenTags` reduces to ''. A single blank on one line is kept, as it is shown.
  const at = (text: string) => (text ? [{ text, line: node.loc.start.line }] : []);
  switch (node.type) {
    case 'StringLiteral':
      return at(node.value as string);
    case 'JSXText':
      return at(betweenTags(node.value as string));
    case 'TemplateLiteral': {
      // A template with values in it has more than one quasi, and its final text is unknown here,
      // so it is passed over. Without values the single quasi is the whole text, with its escapes
      // resolved in `cooked`.
      const [only, ...more] = node.quasis as { value: { cooked: string } }[];
      return more.length ? [] : at(only.value.cooked);
    }
    case 'JSXExpressionContainer':
      return literals(node.expression);
    case 'ConditionalExpression':
      // Both outcomes can reach the screen, so both need an entry; the condition itself is not
      // shown and is left out.
      return [...literals(node.consequent), ...literals(node.alternate)];
    case 'LogicalExpression':
      // Either side may be the result. In `name && 'Three '` the left is an identifier and adds
      // nothing, and the right adds 'Three '.
      return [...literals(node.left), ...literals(node.right)];
    default:
      // Variables and calls end here, among them `copy('Yes', 'إيه')`, which carries its own
      // Arabic. A `translated` call nested in such an expression is still found, because `collect`
      // reaches that call as a node of its own.
      return [];
  }
}

/**
 * Looks at one node alone and leaves its descendants to `collect`; that way a literal is not
 * reported again for the elements around it.
 */
function lookedUp(node: Node): Literal[] {
  if (node.type === 'CallExpression') {
    const { name } = node.callee as { name?: string };
    // The first argument is the English; the locale after it is not a text. A call through an
    // object has no plain `name` on its callee and does not count.
    return name === 'translated' ? literals((node.arguments as Node[])[0]) : [];
  }
  if (node.type !== 'JSXElement') return [];
  const { name, attributes } = node.openingElement as { name: { name?: string }; attributes: Node[] };
  // Finds an attribute by its name. Spread attributes have none, hence the optional access, and
  // what they bring in stays unseen.
  const named = (wanted: string) =>
    attributes.find((attribute) => (attribute.name as { name?: string } | undefined)?.name === wanted);
  // The presence of `translate` is enough; its value is not read. A `Text` without it falls
  // through to `LOOKED_UP`, where it has no line, and gives nothing.
  if (name.name === 'Text' && named('translate')) return (node.children as Node[]).flatMap(literals);
  return (LOOKED_UP[name.name ?? ''] ?? []).flatMap((property) => literals(named(property)?.value));
}

/**
 * Adds the node's own literals before those of its children, into one array passed down the
 * recursion. Results so follow the order of the walk, which the first test relies on.
 */
function collect(node: Node, found: Literal[] = []): Literal[] {
  found.push(...lookedUp(node));
  for (const value of Object.values(node)) {
    // A property may hold one child or a list of them; wrapping the single value lets one loop
    // serve both.
    for (const child of Array.isArray(value) ? value : [value]) if (isNode(child)) collect(child, found);
  }
  return found;
}

it('finds the literals of a view', () => {
  const view = parseExpression(
    `<View>
      <Text translate style={bold}>{busy ? 'One' : "Two"}{name && 'Three '}</Text>
      <Text translate>
        Four and
        five
      </Text>
      <Text>Not this</Text>
      <Action label={copy('Nor this', 'ولا هذا')} />
      <Action label="Six &amp; seven" onPress={() => show(translated('Eight', locale))} />
    </View>`,
    { plugins: ['jsx', 'typescript'] },
  );
  // The order counts in this comparison. The label comes before 'Eight' because the `Action`
  // element is looked at before its `onPress`. The parser has already turned `&amp;` into &, and
  // the blank after 'Three' stays, as it is part of the key.
  expect(collect(view as unknown as Node).map(({ text }) => text)).toEqual([
    'One',
    'Two',
    'Three ',
    'Four and five',
    'Six & seven',
    'Eight',
  ]);
});

// Reading and parsing the source tree takes time, so the test has a limit of 60 seconds of its
// own.
it('every text that views look up has an entry', () => {
  // Two levels up from src/design/catalog is src itself, so the names that follow are relative to
  // it.
  const src = fileURLToPath(new URL('../..', import.meta.url));
  const missing: string[] = [];
  for (const name of readdirSync(src, { recursive: true, encoding: 'utf8' })) {
    // The lounge knows English alone.
    if (!/\.tsx?$/.test(name) || /\.test\.tsx?$/.test(name) || name.startsWith('lounge')) continue;
    const file = join(src, name);
    const code = readFileSync(file, 'utf8');
    if (!/translate|<(Action|BarButton|Cover|Field|Tap)/.test(code)) continue;
    // Only files ending in x are parsed with JSX. In a plain .ts file a type assertion such as
    // `<T>value` would otherwise be taken for a tag.
    const tree = parse(code, {
      sourceType: 'module',
      plugins: name.endsWith('x') ? ['jsx', 'typescript'] : ['typescript'],
    });
    for (const { text, line } of collect(tree.program as unknown as Node)) {
      // Gathers the misses instead of stopping at the first, so one run shows them together.
      // `JSON.stringify` puts quotes around the text, which makes a blank at either end visible;
      // such a blank is enough to miss an entry.
      if (!catalogEntry(text)) missing.push(`${relative(src, file)}:${line} ${JSON.stringify(text)}`);
    }
  }
  expect(missing, 'texts without an entry in src/design/catalog').toEqual([]);
}, 60_000);
