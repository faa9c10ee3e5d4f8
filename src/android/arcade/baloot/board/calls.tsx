// What a player says in Baloot, besides playing a card.
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { CARD_FACE } from '../../cards/faces';
import { Pill } from '../../cards/Pill';
import { Suit } from '../../cards/Suit';
import type { TableMove } from '../../table/room';
import { GOLD, ON_GOLD, RED, useArcadeCopy, useInk } from '../../ui';
import { BALOOT_SUITS, type BalootSuit } from '../cards';
import { projectCalled } from '../projects';
import type { BalootProject } from '../state';
import type { BalootView } from '../view';

/**
 * None of these controls checks whose turn it is; the board decides when they are shown, and they
 * only turn a press into a move.
 */
interface Caller {
  play(move: TableMove): void;
}

interface Bidder extends Caller {
  state: BalootView;
}

/**
 * The same move serves both rounds: the first sends the floor suit, the second the suit of the
 * tile pressed.
 */
const hokum = (suit: BalootSuit) => ({ action: 'bid', bid: 'hokum', suit });

/**
 * An open first round offers Hokum, Sun and Pass. Once a Hokum is pending, its button goes and Sun
 * becomes the way to take it over. In the second round Sun and Pass remain here, while the Hokum
 * suits lie on the felt as SuitBids.
 */
export function Bidding({ state, play }: Bidder) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  // SuitBids falls back to the same suit when there is no floor card, so the two have to agree.
  const floorSuit = state.floorCard?.suit ?? 'S';
  const first = state.phase === 'bid_r1';
  // Tested against null, since seat 0 can be the one that called.
  const pending = first && state.pendingHokumSeat !== null;
  return (
    <View style={styles.row}>
      {first && !pending && (
        <Pill
          label={copy('Hokum', 'حكم')}
          suit={floorSuit}
          color={token('accent')}
          ink={token('on-accent')}
          onPress={() => play(hokum(floorSuit))}
        />
      )}
      <Pill
        label={pending ? copy('Take it · Sun', 'اقلبها صن') : copy('Sun', 'صن')}
        color={GOLD}
        ink={ON_GOLD}
        onPress={() => play({ action: 'bid', bid: 'sun' })}
      />
      <Pill label={copy('Pass', 'بس')} onPress={() => play({ action: 'bid', bid: 'pass' })} />
    </View>
  );
}

/** The second round's Hokum, in any suit but that of the floor card under which they lie. */
export const SuitBids = ({ state, play }: Bidder) => (
  <View style={styles.row}>
    {BALOOT_SUITS.map((suit) => (
      <SuitTile
        key={suit}
        suit={suit}
        passed={suit === (state.floorCard?.suit ?? 'S')}
        onPress={() => play(hokum(suit))}
      />
    ))}
  </View>
);

/**
 * A suit passed in round 1 keeps its place in the row but is disabled and faded to 0.3. Its label
 * then gives the reason instead of naming the bid.
 */
function SuitTile({ suit, passed, onPress }: { suit: BalootSuit; passed: boolean; onPress(): void }) {
  const { copy, plain } = useArcadeCopy();
  const { token } = useZuiTheme();
  return (
    <Tap
      role="button"
      label={
        passed
          ? copy('Passed in round 1', 'انرفض بالدور الأول')
          : plain('Hokum {suit}', 'حكم {suit}', { suit })
      }
      disabled={passed}
      onPress={onPress}
      style={[styles.tile, { borderColor: token(passed ? 'border' : 'accent'), opacity: passed ? 0.3 : 1 }]}
    >
      <Suit suit={suit} size={22} />
    </Tap>
  );
}

/**
 * Passing here is a choice under the double action, not the pass of the bidding, so the two Pass
 * buttons send different moves.
 */
export function Doubling({ play }: Caller) {
  const { copy } = useArcadeCopy();
  return (
    <View style={styles.row}>
      <Pill
        label={copy('Double ×2', 'دبل ×٢')}
        color={RED}
        onPress={() => play({ action: 'double', choice: 'double' })}
      />
      <Pill label={copy('Pass', 'بس')} onPress={() => play({ action: 'double', choice: 'pass' })} />
    </View>
  );
}

interface ProjectsProps extends Caller {
  projects: BalootProject[];
  /** Null while undecided. */
  declared: boolean | null;
  /**
   * Needed here because projects stay on screen while a move is on its way. The other calls vanish
   * then, as the board shows them only when the viewer may act.
   */
  busy: boolean;
}

/**
 * Shows buttons while the choice is open and a line of text afterwards. The test is for null,
 * because false is a decision too: it means hidden.
 */
export function Projects({ projects, declared, busy, play }: ProjectsProps) {
  const { copy, pick } = useArcadeCopy();
  const ink = useInk();
  const list = projects.map(({ type }) => pick(projectCalled(type))).join(' + ');
  // Returns a handler, so decide(true) in the JSX sends nothing until the button is pressed.
  const decide = (declare: boolean) => () => play({ action: 'declare_projects', declare });
  return (
    <View style={styles.row}>
      {declared === null ? (
        <>
          <Pill
            label={copy('Declare {list}', 'أعلن {list}', { list })}
            color={GOLD}
            ink={ON_GOLD}
            disabled={busy}
            onPress={decide(true)}
          />
          <Pill label={copy('Hide', 'أخفِ')} disabled={busy} onPress={decide(false)} />
        </>
      ) : (
        <Text size={13} weight="bold" tone="quiet" style={declared && { color: ink(GOLD) }}>
          {declared
            ? copy('Declared {list}', 'أعلنت {list}', { list })
            : copy('Projects hidden', 'المشاريع مخفية')}
        </Text>
      )}
    </View>
  );
}

/**
 * The row's least height of 42 matches that of the board's controls, so the table does not move
 * when calls replace the turn line.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8, minHeight: 42 },
  tile: {
    width: 46,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    borderWidth: 2,
    backgroundColor: CARD_FACE,
  },
});
