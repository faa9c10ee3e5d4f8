/*
 * Draws the wordmark from two pictures laid over each other, so that the word and its closing mark
 * can differ in colour.
 */
import { View } from 'react-native';
import { Art } from '@/platform/pictures/art';

export const BRAND_RED = '#E62F17';

/**
 * The width follows from the height: a height of 20 gives 90.16.
 */
const WIDTH_TO_HEIGHT = 4.508;
const word = require('../../../assets/brand/HeaderWordmark.png');
/**
 * Drawn at the word's full size from the same corner, so both pictures must share one frame.
 */
const dot = require('../../../assets/brand/HeaderWordmarkDot.png');

export interface WordmarkProps {
  height: number;
  ink?: string;
  comma?: string;
}

/** The product's name and the mark that closes it. */
export function Wordmark({ height, ink = '#FFFFFF', comma = BRAND_RED }: WordmarkProps) {
  const width = height * WIDTH_TO_HEIGHT;
  return (
    <View role="img" aria-label="zemb" style={{ width, height }}>
      <Art source={word} width={width} height={height} color={ink} />
      <View style={{ position: 'absolute' }}>
        <Art source={dot} width={width} height={height} color={comma} />
      </View>
    </View>
  );
}
