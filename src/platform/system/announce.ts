import { AccessibilityInfo } from 'react-native';

/** Lets a screen reader say what shows only to the eye; its place on the screen stays. */
export const announce = (text: string): void => AccessibilityInfo.announceForAccessibility(text);
