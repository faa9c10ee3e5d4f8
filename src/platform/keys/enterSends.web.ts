import type { KeyboardEvent } from 'react';
import type { TextInputProps } from 'react-native';

const atComputer = matchMedia('(hover: hover) and (pointer: fine)');

export function enterSends(send: () => void): Pick<TextInputProps, 'onKeyPress'> {
  const press = (event: KeyboardEvent) => {
    // While a word is being composed, Enter chooses it.
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing || !atComputer.matches)
      return;
    event.preventDefault();
    send();
  };
  return { onKeyPress: press as never };
}

/** Held down for a moment, Enter would try a wrong password until no try is left. */
const onlyOnce = (event: KeyboardEvent) => {
  if (event.key === 'Enter' && event.repeat) event.preventDefault();
};

export const typesOn = (): Pick<TextInputProps, 'blurOnSubmit' | 'onKeyPress'> => ({
  blurOnSubmit: !atComputer.matches,
  onKeyPress: onlyOnce as never,
});
