import { Children, isValidElement, type ReactNode } from 'react';

/** The words in what a component draws, as far as they are written between its tags. */
export const textOf = (node: ReactNode): string =>
  Children.toArray(node)
    .map((child) =>
      isValidElement<{ children?: ReactNode }>(child) ? textOf(child.props.children) : String(child),
    )
    .join('');
