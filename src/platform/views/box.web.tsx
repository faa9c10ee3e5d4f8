import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { ground, webElement } from './webElement';

export interface BoxProps {
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** The web library's own view brings listeners for touches and layout that a row has no use for. */
export const Box = ({ style, children }: BoxProps) => webElement('div', { style: [ground, style], children });
