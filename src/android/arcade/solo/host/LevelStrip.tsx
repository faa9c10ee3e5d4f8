/*
 * Shows a game's campaign levels as a sideways scrolling row of buttons and reports the one tapped
 * through onPick. The selected level comes from the parent, while the unlocked limit and the stars
 * are read from the stored campaign. Once the buttons have been laid out, the row jumps to the
 * selected one.
 */
import { useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { SoloGame } from '../../catalogue';
import { GOLD, useArcadeCopy, useInk } from '../../ui';
import { LEVELS, STARRED } from './campaign';
import { storedCampaign } from './recordsStore';

/**
 * Also used to work out the scroll position, so button size and gap must match what the styles lay
 * out.
 */
const BUTTON = 44;
const GAP = 6;

export interface LevelStripProps {
  game: SoloGame;
  selected: number;
  onPick(level: number): void;
}

export function LevelStrip({ game, selected, onPick }: LevelStripProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const ink = useInk();
  const { unlocked, stars } = storedCampaign(game).use();
  const strip = useRef<ScrollView>(null);
  // Leaves up to two earlier levels in view: level 7 scrolls by 4 × 50 = 200, which puts level 5
  // first, and levels 1 to 3 stay at 0. It runs when the content's size changes, as there is
  // nothing to scroll before that; a new selection alone does not move the row.
  const showSelected = () =>
    strip.current?.scrollTo({ x: Math.max(0, selected - 3) * (BUTTON + GAP), animated: false });

  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      onContentSizeChange={showSelected}
      style={styles.low}
      contentContainerStyle={styles.strip}
    >
      {Array.from({ length: LEVELS[game] ?? 0 }, (_, index) => {
        // Levels count from 1, also as keys of stars. A game without an entry in LEVELS gets no
        // buttons.
        const level = index + 1;
        const on = level === selected;
        // Locked levels stay in the row, faded and disabled; the level equal to unlocked can be
        // played.
        const locked = level > unlocked;
        return (
          <Tap
            key={level}
            role="button"
            label={
              locked
                ? copy('Level {level}, locked', 'المستوى {level}، مقفل', { level })
                : copy('Level {level}', 'المستوى {level}', { level })
            }
            selected={on}
            disabled={locked}
            onPress={() => onPick(level)}
            style={[
              styles.level,
              { backgroundColor: token(on ? 'accent' : 'bg2'), borderColor: token('border') },
              locked && styles.locked,
            ]}
          >
            <Text size={14} weight="bold" tone={on ? 'on-accent' : 'fg'}>
              {level}
            </Text>
            {STARRED.includes(game) && (
              <Text size={8} weight="bold" style={{ color: on ? token('on-accent') : ink(GOLD) }}>
                {'★'.repeat(stars[level] ?? 0) || '·'}
              </Text>
            )}
          </Tap>
        );
      })}
    </ScrollView>
  );
}

/**
 * The strip's flexGrow lets a short row fill the width, so that its buttons can be centred.
 */
const styles = StyleSheet.create({
  // By itself it takes all the height that its page has left.
  low: { flexGrow: 0 },
  strip: { flexGrow: 1, justifyContent: 'center', gap: GAP, paddingBottom: 10 },
  level: {
    minWidth: BUTTON,
    minHeight: BUTTON,
    borderRadius: 12,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  locked: { opacity: 0.4 },
});
