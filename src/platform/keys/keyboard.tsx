import { type ReactNode, useEffect, useState } from 'react';
import { Keyboard, KeyboardAvoidingView, type StyleProp, type ViewStyle } from 'react-native';

export const dismissKeyboard = () => Keyboard.dismiss();

/** Reports the height that the keyboard covers, 0 once it is gone. */
export function onKeyboard(listener: (height: number) => void): () => void {
  const shown = Keyboard.addListener('keyboardDidShow', (event) => listener(event.endCoordinates.height));
  const hidden = Keyboard.addListener('keyboardDidHide', () => listener(0));
  return () => {
    shown.remove();
    hidden.remove();
  };
}

export function useKeyboardShown(): boolean {
  const [shown, setShown] = useState(Keyboard.isVisible);
  useEffect(() => onKeyboard((height) => setShown(height > 0)), []);
  return shown;
}

/** A view that shrinks so that the keyboard covers nothing of it. */
export function KeyboardAvoider({ style, children }: { style?: StyleProp<ViewStyle>; children: ReactNode }) {
  return (
    <KeyboardAvoidingView behavior="padding" style={style}>
      {children}
    </KeyboardAvoidingView>
  );
}
