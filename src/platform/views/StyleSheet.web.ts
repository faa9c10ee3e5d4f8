// tools/web/libraries.cjs puts this in the place of the web library's own, which makes CSS of every style as soon as
// its module runs. Most styles of the first script belong to cards and sheets that the first frame does not show, so
// here each waits until a view wears it, or until the page is idle: the next screens find theirs ready.
import { idle } from '../system/idle';

type Styles = Record<string, object>;

/** The sheet is also the function that finds the classes for what a view wears. */
type Library = ((worn: unknown, options?: object) => unknown) & { create(styles: Styles): Styles };

// By its file, as nobody else asks for it: Metro answers the same name alike for all the app's modules.
const library: Library = require('react-native-web/dist/exports/StyleSheet/index.js').default;
const waiting = new Set<object>();
/** How many styles become CSS in one idle moment: about a millisecond's work. */
const AT_ONCE = 20;
let isMakingAhead = false;

function make(worn: unknown): void {
  if (Array.isArray(worn)) worn.forEach(make);
  else if (worn && waiting.delete(worn)) library.create({ worn });
}

async function makeAhead(): Promise<void> {
  if (isMakingAhead) return;
  isMakingAhead = true;
  while (waiting.size > 0) {
    await idle();
    let left = AT_ONCE;
    for (const style of waiting) {
      make(style);
      if (--left === 0) break;
    }
  }
  isMakingAhead = false;
}

function create(styles: Styles): Styles {
  for (const [name, style] of Object.entries(styles)) {
    // The library's own resets are named in their classes.
    if (name.includes('$raw')) library.create({ [name]: style });
    else if (style) waiting.add(style);
  }
  void makeAhead();
  return styles;
}

function classesOf(worn: unknown, options?: object): unknown {
  if (waiting.size > 0) make(worn);
  return library(worn, options);
}

export default Object.assign(classesOf, library, { create });
