/** A text that honours `adjustsFontSizeToFit`, as every text does on a phone. */
export { Text as FittingText } from 'react-native';
