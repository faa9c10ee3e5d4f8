import { type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

const isTyping = () => document.activeElement?.matches('input, textarea, [contenteditable="true"]') ?? false;

/** A button that opens something keeps the focus, which comes back to it. */
export function dismissKeyboard(): void {
  if (isTyping()) (document.activeElement as HTMLElement).blur();
}

/** A focused text field stands for a shown keyboard; the browser itself makes room for it. */
export function onKeyboard(listener: (height: number) => void): () => void {
  const report = () => {
    const covered = window.innerHeight - (window.visualViewport?.height ?? window.innerHeight);
    listener(isTyping() ? Math.max(1, Math.round(covered)) : 0);
  };
  // While focus moves from one field to the next, no field has it: look again once it has settled.
  const settle = () => setTimeout(report);
  document.addEventListener('focusin', settle);
  document.addEventListener('focusout', settle);
  return () => {
    document.removeEventListener('focusin', settle);
    document.removeEventListener('focusout', settle);
  };
}

export function useKeyboardShown(): boolean {
  const [shown, setShown] = useState(isTyping);
  useEffect(() => onKeyboard((height) => setShown(height > 0)), []);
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
