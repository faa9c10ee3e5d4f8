import { useEffect, useRef } from 'react';
import { Text, type TextProps } from 'react-native';
import { announce } from '../system/announce';
import { useIsFocused } from '../window/isFocused';
import { textOf } from './textOf';

/** React Native's text drops `aria-live`; and a phone says how such a text changes, but not what it begins with. */
function LiveText({ 'aria-live': live = 'polite', ...props }: TextProps) {
  const first = useRef(textOf(props.children));
  useEffect(() => {
    if (first.current) announce(first.current);
  }, []);
  return <Text accessibilityLiveRegion={live === 'off' ? 'none' : live} {...props} />;
}

/** To Android all screens are one window: nothing else would tell a screen reader which of them is in front now. */
function ScreenTitle(props: TextProps) {
  const inFront = useIsFocused();
  const title = textOf(props.children);
  useEffect(() => {
    if (inFront) announce(title);
  }, [inFront, title]);
  return <Text {...props} />;
}

/** The component for a text with these props. Every text of a phone honours `adjustsFontSizeToFit`. */
export function textFor({ 'aria-live': live, accessibilityLiveRegion, role }: TextProps, level?: number) {
  if (level === 1) return ScreenTitle;
  return live || accessibilityLiveRegion || role === 'alert' ? LiveText : Text;
}
