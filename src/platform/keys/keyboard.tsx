import { type ReactNode, useEffect, useState } from 'react';
import { Keyboard, type StyleProp, type ViewStyle } from 'react-native';
import { KeyboardAvoidingView, KeyboardEvents, KeyboardProvider } from 'react-native-keyboard-controller';
import { createStore } from '../system/store';

export const dismissKeyboard = () => Keyboard.dismiss();

export function useKeyboardShown(): boolean {
  const [shown, setShown] = useState(() => Keyboard.isVisible());
  useEffect(() => {
    const shows = Keyboard.addListener('keyboardDidShow', (event) =>
      setShown(event.endCoordinates.height > 0),
    );
    const hides = Keyboard.addListener('keyboardDidHide', () => setShown(false));
    return () => {
      shows.remove();
      hides.remove();
    };
  }, []);
  return shown;
}

/** Stands around the whole app. The window does not shrink for the keyboard, so its movement has to be followed. */
export const KeyboardRoot = ({ children }: { children: ReactNode }) => (
  <KeyboardProvider>{children}</KeyboardProvider>
);

/**
 * One that floats covers nothing, nor does the strip that is left of it beside a real keyboard, nor one over the other app
 * of a divided screen. The library would go on keeping free what the keyboard has covered before.
 */
const covers = createStore(true);
for (const event of ['keyboardWillShow', 'keyboardDidShow'] as const) {
  KeyboardEvents.addListener(event, ({ height }) => covers.set(height > 0));
}

/** Moves the view's lower edge, as the library counts it, out of the reach of any keyboard. */
const OUT_OF_REACH = -100_000;

interface KeyboardAvoiderProps {
  /** What its content leaves free at the lower edge for the system's bar. The keyboard covers that bar. */
  free?: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A view that shrinks so that the keyboard covers nothing of it. */
export function KeyboardAvoider({ free = 0, style, children }: KeyboardAvoiderProps) {
  return (
    <KeyboardAvoidingView
      behavior="padding"
      automaticOffset
      keyboardVerticalOffset={covers.use() ? -free : OUT_OF_REACH}
      style={style}
    >
      {children}
    </KeyboardAvoidingView>
  );
}
