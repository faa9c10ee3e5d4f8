import { useEffect, useRef } from 'react';
import { Text, type TextProps } from 'react-native';
import { announce } from '../system/announce';
import { useScreenTitle } from './screenTitle';
import { textOf } from './textOf';

/** React Native's text drops `aria-live`; and a phone says how such a text changes, but not what it begins with. */
function LiveText({ 'aria-live': live = 'polite', ...props }: TextProps) {
  const first = useRef(textOf(props.children));
  useEffect(() => {
    if (first.current) announce(first.current);
  }, []);
  return <Text accessibilityLiveRegion={live === 'off' ? 'none' : live} {...props} />;
}

function ScreenTitle(props: TextProps) {
  useScreenTitle(props.children);
  return <Text {...props} />;
}

/** The component for a text with these props. Every text of a phone honours `adjustsFontSizeToFit`. */
export function textFor({ 'aria-live': live, accessibilityLiveRegion, role }: TextProps, level?: number) {
  if (level === 1) return ScreenTitle;
  return live || accessibilityLiveRegion || role === 'alert' ? LiveText : Text;
}
