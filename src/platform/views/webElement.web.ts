import type { ReactElement } from 'react';
import * as library from 'react-native';

type CreateElement = (element: string, props: object) => ReactElement;

/** An element of the page that takes the style sheets of the web library, but none of its views' machinery. */
export const webElement = (library as unknown as { unstable_createElement: CreateElement })
  .unstable_createElement;

/** The name's ending makes the library place these rules before all others. */
export const { ground$raw: ground } = library.StyleSheet.create({
  ground$raw: {
    alignItems: 'stretch',
    backgroundColor: 'transparent',
    border: '0 solid black',
    boxSizing: 'border-box',
    display: 'flex',
    flexBasis: 'auto',
    flexDirection: 'column',
    flexShrink: 0,
    margin: 0,
    minHeight: 0,
    minWidth: 0,
    padding: 0,
    position: 'relative',
    textAlign: 'inherit',
    zIndex: 0,
  } as object,
});
