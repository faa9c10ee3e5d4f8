import { type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

const isTyping = () => document.activeElement?.matches('input, textarea, [contenteditable="true"]') ?? false;

/** A button that opens something keeps the focus, which comes back to it. */
export function dismissKeyboard(): void {
  if (isTyping()) (document.activeElement as HTMLElement).blur();
}

const coveredHeight = () =>
  Math.round(window.innerHeight - (window.visualViewport?.height ?? window.innerHeight));

/** A focused text field stands for a shown keyboard; the browser itself makes room for it. */
export function useKeyboardShown(): boolean {
  const [shown, setShown] = useState(isTyping);
  useEffect(() => {
    let covered = coveredHeight();
    // Android's back button puts the keyboard away and leaves the focus.
    const resized = () => {
      const before = covered;
      covered = coveredHeight();
      if (before > 0 && covered <= 0) dismissKeyboard();
    };
    // While focus moves from one field to the next, no field has it: look again once it has settled.
    const settle = () => setTimeout(() => setShown(isTyping()));
    document.addEventListener('focusin', settle);
    document.addEventListener('focusout', settle);
    window.visualViewport?.addEventListener('resize', resized);
    return () => {
      document.removeEventListener('focusin', settle);
      document.removeEventListener('focusout', settle);
      window.visualViewport?.removeEventListener('resize', resized);
    };
  }, []);
  return shown;
}

export const KeyboardRoot = ({ children }: { children: ReactNode }) => children;

interface KeyboardAvoiderProps {
  free?: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function KeyboardAvoider({ style, children }: KeyboardAvoiderProps) {
  return <View style={style}>{children}</View>;
}
