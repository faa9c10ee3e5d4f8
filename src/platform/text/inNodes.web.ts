import { Children, createElement, type ReactNode } from 'react';

/** Of a word or a number; elements, and what draws nothing, are objects. */
const inNode = (piece: ReactNode) => (typeof piece === 'object' ? piece : createElement('span', null, piece));

/**
 * A browser that translates the page puts elements of its own in the place of its words. React fails where it then looks
 * for one of several pieces of a text, so each has an element that stays.
 */
export const inNodes = (pieces: ReactNode): ReactNode =>
  Array.isArray(pieces) ? Children.map(pieces, inNode) : pieces;
