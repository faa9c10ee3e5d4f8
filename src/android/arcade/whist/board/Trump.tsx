/*
 * Fills the pill beside the board's buttons and supplies the small wording parts that Recap uses
 * too. While bidding runs, Trump shows the high bid; in other phases it shows the trump suit and,
 * if there is one, the contract with its bidder. Words sets the common text style, and TrumpWords
 * builds on it.
 */
import { StyleSheet } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Phrase } from '../../cards/lines';
import { Suit } from '../../cards/Suit';
import type { NameOf } from '../../seats';
import { useArcadeCopy } from '../../ui';
import type { WhistSuit } from '../cards';
import type { WhistView } from '../view';
import { Bid } from './Bid';

/** The pill that says what is trump, or how high the bidding stands. */
export function Trump({ state, name }: { state: WhistView; name: NameOf }) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  // Either may be null: nobody has bid yet, or the hand is played without a contract.
  const { highBid, contract } = state;
  const color = token('fg');
  // The phase is tested first, so trumpSuit is not read during the bidding, when a null there
  // would be shown as "No trump".
  return (
    <Phrase style={[styles.pill, { borderColor: token('accent-ink'), backgroundColor: token('bg2') }]}>
      {state.phase === 'bid' ? (
        <>
          <Words
            text={highBid ? copy('High bid', 'أعلى مزايدة') : copy('Bidding', 'المزايدة')}
            color={color}
          />
          {highBid && <Bid tricks={highBid.tricks} suit={highBid.suit} color={color} />}
        </>
      ) : (
        <>
          <TrumpWords suit={state.trumpSuit} color={color} />
          {contract && (
            <>
              <Words text="·" color={color} />
              <Bid tricks={contract.tricks} suit={contract.suit} color={color} />
              <Text numberOfLines={1} size={12} tone="fg" style={styles.name}>
                {name(contract.seat)}
              </Text>
            </>
          )}
        </>
      )}
    </Phrase>
  );
}

export const Words = ({ text, color }: { text: string; color: string }) => (
  <Text size={12} weight="bold" style={{ color }}>
    {text}
  </Text>
);

/**
 * A null suit means the hand has no trump; it gets its own words and no suit sign.
 */
export function TrumpWords({ suit, color }: { suit: WhistSuit | null; color: string }) {
  const { copy } = useArcadeCopy();
  return (
    <>
      <Words text={suit ? copy('Trump', 'الحكم') : copy('No trump', 'بدون حكم')} color={color} />
      {suit && <Suit suit={suit} size={14} color={color} />}
    </>
  );
}

/**
 * Pill and name may both shrink, so a long bidder's name is cut to one line before it crowds the
 * buttons in the same row.
 */
const styles = StyleSheet.create({
  pill: { flexShrink: 1, minHeight: 36, paddingHorizontal: 12, borderRadius: 18, borderWidth: 1 },
  name: { flexShrink: 1 },
});
