import type { DirectionProps } from './textDirectionTypes';

const nothing: DirectionProps = {};

/** What a text or text field needs beside its style to run in the given direction: on the phone nothing. */
export const directionProps = (_rtl: boolean): DirectionProps => nothing;

/** For a text inside another one: it runs with the sentence around it. */
export const inheritedDirection: DirectionProps = {};
