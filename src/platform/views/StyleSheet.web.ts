// tools/web/libraries.cjs puts this in the place of the web library's own, which makes CSS of every style as soon as
// its module is loaded. Most styles of the first script belong to cards and sheets that the first screen does not
// show, so here each waits until a view wears it.
type Styles = Record<string, object>;

/** The sheet is also the function that finds the classes for what a view wears. */
type Library = ((worn: unknown, options?: object) => unknown) & { create(styles: Styles): Styles };

// By its file, as nobody else asks for it: Metro answers the same name alike for all the app's modules.
const library: Library = require('react-native-web/dist/exports/StyleSheet/index.js').default;
const waiting = new WeakSet<object>();

function make(worn: unknown): void {
  if (Array.isArray(worn)) worn.forEach(make);
  else if (worn && waiting.delete(worn)) library.create({ worn });
}

function create(styles: Styles): Styles {
  for (const [name, style] of Object.entries(styles)) {
    // The library's own resets are named in their classes.
    if (name.includes('$raw')) library.create({ [name]: style });
    else if (style) waiting.add(style);
  }
  return styles;
}

function classesOf(worn: unknown, options?: object): unknown {
  make(worn);
  return library(worn, options);
}

export default Object.assign(classesOf, library, { create });
