/*
 * Draws the die as a button that shows the rolled value, or passing random faces just after a
 * roll. `useTumble` watches the `rolls` counter, and while it returns a face, that face hides the
 * real value. The value itself comes from outside; the random faces are for show and decide
 * nothing.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTicking } from '@/core/time/whileShown';
import { Icon } from '@/design/controls/Icon';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Circle, Svg } from '@/platform/views/svg';
import { PIPS } from '../../kit/pips';
import { rollDieSecure } from '../../seats';
import { useArcadeCopy } from '../../ui';

const FACE_MS = 70;
const FACES = 6;

/** The face that shows while the die tumbles, which it does after every roll. */
function useTumble(rolls: number): number | null {
  // Starts with nothing left, so a die that first appears after some rolls lies still.
  const [tumble, setTumble] = useState({ rolls, left: 0, face: 1 });
  const turn = (left: number) => setTumble({ rolls, left, face: rollDieSecure() });
  // Sets state while rendering, so the old face is not shown first. `turn` stores the new `rolls`,
  // which makes this condition false on the next pass and ends the loop.
  if (tumble.rolls !== rolls) turn(FACES);
  // Six faces of 70 ms make a tumble of 420 ms.
  useTicking(() => turn(tumble.left - 1), tumble.left > 0 ? FACE_MS : null);
  return tumble.left > 0 ? tumble.face : null;
}

interface DieProps {
  /**
   * Null before there is a value, which shows the dice icon. Otherwise it must be an index of
   * `PIPS`, 0 to 6.
   */
  value: number | null;
  /**
   * Only a change counts, so rolling the same value twice still tumbles.
   */
  rolls: number;
  color: string;
  canRoll: boolean;
  roll(): void;
}

export function Die({ value, rolls, color, canRoll, roll }: DieProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const tumbling = useTumble(rolls);
  // Pips are placed at 9, 24 and 39 in a drawing of 48, which leaves equal margins.
  const face = tumbling ?? value;
  return (
    <Tap
      role="button"
      label={value === null ? copy('Die', 'الزهر') : copy('Die, {value}', 'الزهر، {value}', { value })}
      disabled={!canRoll}
      onPress={roll}
      style={[
        styles.die,
        { backgroundColor: token('bg2'), borderColor: color, borderWidth: canRoll ? 4 : 2 },
      ]}
      pressedStyle={canRoll ? styles.pressed : undefined}
    >
      <View
        style={[styles.face, tumbling !== null && { transform: [{ rotate: `${tumbling * 31 - 100}deg` }] }]}
      >
        {face === null ? (
          <Icon name="dice" size={40} color={color} />
        ) : (
          <Svg width={48} height={48}>
            {PIPS[face].map(([column, row]) => (
              <Circle
                key={`${column}${row}`}
                cx={9 + 15 * column}
                cy={9 + 15 * row}
                r={5}
                fill={token('fg')}
              />
            ))}
          </Svg>
        )}
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  die: { width: 72, height: 72, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
  pressed: { transform: [{ scale: 0.94 }] },
  face: { pointerEvents: 'none' },
});
