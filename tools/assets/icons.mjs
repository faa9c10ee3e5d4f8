// npm run icons: cuts the icon font down to the glyphs that the app names, and lists them for the type of `Icon`.
// Run it when a screen uses a new icon. Other texts that happen to be a glyph's name cost a few bytes each.
// Glyphs that the font holds already stay, for work that is under way; `npm run icons -- --trim` drops them.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import subsetFont from 'subset-font';

const root = join(import.meta.dirname, '../..');
const source = join(root, 'node_modules/@expo/vector-icons/build/vendor/react-native-vector-icons');
const all = JSON.parse(readFileSync(join(source, 'glyphmaps/Ionicons.json'), 'utf8'));

const list = join(root, 'src/design/controls/iconGlyphs.json');
const used = new Set(
  process.argv.includes('--trim') ? [] : Object.keys(JSON.parse(readFileSync(list, 'utf8'))),
);
for (const file of readdirSync(join(root, 'src'), { recursive: true })) {
  if (!/\.tsx?$/.test(file)) continue;
  const code = readFileSync(join(root, 'src', file), 'utf8');
  for (const [, text] of code.matchAll(/['"]([a-z0-9-]+)['"]/g)) {
    if (Object.hasOwn(all, text)) used.add(text);
  }
}
const glyphs = Object.fromEntries([...used].sort().map((name) => [name, all[name]]));
writeFileSync(list, `${JSON.stringify(glyphs, null, 2)}\n`);

const font = readFileSync(join(source, 'Fonts/Ionicons.ttf'));
const text = String.fromCodePoint(...Object.values(glyphs));
const fonts = join(root, 'assets/fonts');
writeFileSync(join(fonts, 'ionicons.ttf'), await subsetFont(font, text, { targetFormat: 'truetype' }));
writeFileSync(join(fonts, 'web/ionicons.woff2'), await subsetFont(font, text, { targetFormat: 'woff2' }));
console.log(`The icon font holds ${used.size} glyphs.`);
