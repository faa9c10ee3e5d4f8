import { useContext } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import type { TextWeight } from '@/design/fonts';
import { Text } from '@/design/Text';
import { TextSettingsContext } from '@/design/textSettings';

export interface FigureProps {
  value: number;
  size: number;
  color: string;
  weight?: TextWeight;
  style?: StyleProp<TextStyle>;
}

/** A number in a cell of a board. It is as large as the cell allows, whatever size the reader gives to texts. */
export function Figure({ value, size, color, weight = 'bold', style }: FigureProps) {
  const unscaled = size / useContext(TextSettingsContext).textScale;
  return (
    <Text
      allowFontScaling={false}
      size={unscaled}
      weight={weight}
      style={[{ color, lineHeight: 1.27 * unscaled, textAlign: 'center' }, style]}
    >
      {value}
    </Text>
  );
}
