import { I18nManager, type ViewStyle } from 'react-native';

/** Layouts stay left-to-right in every language; Arabic runs right-to-left inside its own texts. */
export function neverMirrorLayout() {
  I18nManager.allowRTL(false);
  I18nManager.forceRTL(false);
}

/** For the view around the whole app. */
export const leftToRight: ViewStyle = { direction: 'ltr' };
