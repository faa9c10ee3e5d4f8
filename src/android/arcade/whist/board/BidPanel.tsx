/*
 * Lets a player put a bid together from a row of trick counts and a row of suits, then send it or
 * pass. The choice lives in the panel until the bid key hands it to the caller. That key compares
 * the choice with the highest bid on every render and is disabled while it would not beat it.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Phrase } from '../../cards/lines';
import { Suit } from '../../cards/Suit';
import { useArcadeCopy } from '../../ui';
import { bidStrength } from '../bidding';
import { WHIST_BID_SUITS, type WhistBidSuit } from '../cards';
import type { WhistContract } from '../state';
import { Bid } from './Bid';

const TRICKS = [7, 8, 9, 10, 11, 12, 13];
/**
 * A least height for each key. Three rows and two gaps make 3 × 38 + 2 × 6 = 126, which is right
 * only as long as no key grows taller.
 */
const KEY_HEIGHT = 38;
const GAP = 6;
/** Of its three rows. */
export const BID_PANEL_HEIGHT = 3 * KEY_HEIGHT + 2 * GAP;

interface BidPanelProps {
  highBid: WhistContract | null;
  busy: boolean;
  /**
   * A pass is an object here, while applyWhistBid takes the word 'pass', so the choice cannot go
   * there as it stands.
   */
  onBid(choice: { pass: true } | { tricks: number; suit: WhistBidSuit }): void;
}

export function BidPanel({ highBid, busy, onBid }: BidPanelProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  // The highest bid is read on the first render only. If a higher one arrives later, the chosen
  // keys stay as they are.
  const [tricks, setTricks] = useState(highBid?.tricks ?? TRICKS[0]);
  const [suit, setSuit] = useState<WhistBidSuit>('C');
  // The same measure as in applyWhistBid, where a tie loses. Over a bid of 8 in C the panel opens
  // on exactly that, so the bid key stays disabled until the player picks something stronger.
  const beats = !highBid || bidStrength(tricks, suit) > bidStrength(highBid.tricks, highBid.suit);
  return (
    <View style={styles.panel}>
      <View style={styles.row}>
        {TRICKS.map((count) => (
          <Key key={count} label={String(count)} chosen={count === tricks} onPress={() => setTricks(count)}>
            <Legend text={String(count)} lit={count === tricks} />
          </Key>
        ))}
      </View>
      <View style={styles.row}>
        {WHIST_BID_SUITS.map((code) => (
          <Key key={code} label={code} chosen={code === suit} onPress={() => setSuit(code)}>
            {code === 'NT' ? (
              <Legend text={code} lit={code === suit} />
            ) : (
              <Suit suit={code} size={17} color={token(code === suit ? 'on-accent' : 'fg')} />
            )}
          </Key>
        ))}
      </View>
      <View style={styles.row}>
        <Key disabled={busy} onPress={() => onBid({ pass: true })}>
          <Legend text={copy('Pass', 'باس')} lit={false} />
        </Key>
        <Key lit disabled={busy || !beats} onPress={() => onBid({ tricks, suit })}>
          <Phrase>
            <Legend text={copy('Bid', 'زايد')} lit />
            <Bid tricks={tricks} suit={suit} color={token('on-accent')} size={14} />
          </Phrase>
        </Key>
      </View>
    </View>
  );
}

interface KeyProps {
  label?: string;
  chosen?: boolean;
  lit?: boolean;
  disabled?: boolean;
  onPress(): void;
  children: ReactNode;
}

/**
 * A key in a row of choices lights up when chosen; the bid key sets lit itself and has no chosen
 * state. The remaining props go on to Tap, so disabled both blocks the press and dims the key.
 */
function Key({ chosen, lit = chosen, ...tap }: KeyProps) {
  const { token } = useZuiTheme();
  const face = { backgroundColor: token(lit ? 'accent' : 'bg3'), opacity: tap.disabled ? 0.4 : 1 };
  return <Tap role="button" selected={chosen} style={[styles.key, face]} {...tap} />;
}

const Legend = ({ text, lit }: { text: string; lit: boolean }) => (
  <Text size={14} weight="bold" tone={lit ? 'on-accent' : 'fg'}>
    {text}
  </Text>
);

const styles = StyleSheet.create({
  panel: { gap: GAP },
  row: { flexDirection: 'row', gap: GAP },
  key: { flex: 1, minHeight: KEY_HEIGHT, alignItems: 'center', justifyContent: 'center', borderRadius: 10 },
});
