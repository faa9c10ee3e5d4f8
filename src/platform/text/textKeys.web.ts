import type { KeyboardEvent } from 'react';
import type { TextProps } from 'react-native';

/** The browser turns Enter into a click on its own links alone. */
export const textKeys = (press: TextProps['onPress']): TextProps => {
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.target !== event.currentTarget) return;
    event.preventDefault();
    press?.(event as never);
  };
  return { onKeyDown } as TextProps;
};
