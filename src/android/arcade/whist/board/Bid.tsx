/*
 * Draws a bid as its number of tricks followed by the suit's sign, both in the given color; a bid
 * of 9 without trump has no sign and reads 9 NT.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { Suit } from '../../cards/Suit';
import type { WhistBidSuit } from '../cards';

interface BidProps {
  tricks: number;
  suit: WhistBidSuit;
  color: string;
  size?: number;
}

export const Bid = ({ tricks, suit, color, size = 12 }: BidProps) => (
  <View style={styles.bid}>
    <Text size={size} weight="bold" style={{ color }}>
      {suit === 'NT' ? `${tricks} NT` : String(tricks)}
    </Text>
    {suit !== 'NT' && <Suit suit={suit} size={size} color={color} />}
  </View>
);

const styles = StyleSheet.create({ bid: { flexDirection: 'row', alignItems: 'center', gap: 2 } });
