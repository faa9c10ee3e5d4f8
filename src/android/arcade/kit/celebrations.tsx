/*
 * Celebrates a good move with a burst of confetti, or with a banner that also plays a sound and
 * has a burst of its own. Each piece hides itself after a fixed time and remembers this in its own
 * state, so it has to be mounted anew to show again. The burst sees to that with its trigger as
 * the key; the banner leaves it to its owner.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAfter } from '@/core/time/debounce';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Keyframes } from '@/platform/motion/animated';
import { Lively } from '@/platform/motion/lively';
import { combo, sfx } from './cues';
import { particlesOf } from './particles';
import { useMotion, useStill } from './useMotion';

const BURST_MS = 820;
const BANNER_MS = 1600;

export interface ParticleBurstProps {
  /** Each new positive value fires one burst. */
  trigger: number;
  count?: number;
  spread?: number;
}

/** Confetti over its parent. */
export function ParticleBurst({ trigger, count = 16, spread = 96 }: ParticleBurstProps) {
  const still = useStill();
  // A trigger going from 1 to 2 replaces a burst that is still flying, while a redraw with the
  // same 2 leaves it alone.
  return trigger > 0 && !still ? <Confetti key={trigger} count={count} spread={spread} /> : null;
}

function Confetti({ count, spread }: { count: number; spread: number }) {
  const [flying, setFlying] = useState(true);
  // As long as the flight of the particles, so they are removed just as they arrive.
  useAfter(null, BURST_MS, () => setFlying(false));
  if (!flying) return null;
  return (
    <View aria-hidden style={styles.origin}>
      {particlesOf(count, spread).map(({ size, color, radius, flight }, index) => (
        <Keyframes
          key={index}
          running
          frames={flight}
          duration={BURST_MS}
          style={[
            styles.particle,
            { width: size, height: size, margin: -size / 2, borderRadius: radius, backgroundColor: color },
          ]}
        />
      ))}
    </View>
  );
}

/** Announces one combo and goes. Give each combo's banner a key of its own. */
export function ComboBanner({ title, step }: { title: string; step: number }) {
  const { token } = useZuiTheme();
  const { pop } = useMotion();
  // Nothing sets this back to true. A banner reused for the next combo after it has gone would
  // play the sound but stay hidden, hence the key.
  const [shown, setShown] = useState(true);
  // Tied to the step alone, so a redraw or a new title does not repeat the sound.
  useEffect(() => {
    sfx(combo(step));
  }, [step]);
  useAfter(step, BANNER_MS, () => setShown(false));
  if (!shown) return null;
  return (
    <View style={styles.banner}>
      <ParticleBurst trigger={step} count={12} spread={74} />
      <Lively entering={pop} style={[styles.pill, { backgroundColor: token('accent') }]}>
        <Text aria-live="polite" size={15} weight="bold" tone="on-accent">
          {title}
        </Text>
      </Lively>
    </View>
  );
}

const styles = StyleSheet.create({
  origin: { position: 'absolute', left: '50%', top: '28%', zIndex: 20, pointerEvents: 'none' },
  particle: { position: 'absolute' },
  banner: {
    position: 'absolute',
    top: 8,
    left: 0,
    right: 0,
    zIndex: 10,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  pill: { zIndex: 30, borderRadius: 18, paddingHorizontal: 16, paddingVertical: 8 },
});
