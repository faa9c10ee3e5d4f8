/*
 * Draws the row of spell buttons and the caption below it for one seat, and reports taps through
 * `choose`. It holds no choice itself: `chosen` comes from the parent, decides the highlighted
 * button and the caption, and goes back as a spell or null. Charges and targets are read from
 * `magic` on each render. The squares of the board take their tints from the same `SPELL_LOOKS`,
 * so a button matches the frames that its spell draws.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import type { Pair } from '@/design/sentence';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import type { Seat } from '../../seats';
import { Caption, useArcadeCopy, useInk, usePanel } from '../../ui';
import { SPELL_NAMES, WIZARD_SPELLS, type WizardMagic, type WizardSpell } from '../duelState';

export const SPELL_LOOKS: Record<WizardSpell, { icon: IconName; tint: string; hint: Pair }> = {
  incendio: {
    icon: 'flame',
    tint: '#FF6B24',
    hint: ['Choose an enemy piece to burn', 'اختار قطعة للخصم تحرقها'],
  },
  protego: {
    icon: 'shield-half',
    tint: '#C79A06',
    hint: ['Shield one of your pieces', 'احمِ وحدة من قطعك'],
  },
  apparate: {
    icon: 'sparkles',
    tint: '#8A5CFF',
    hint: ['Choose two of your pieces to swap', 'اختار قطعتين من قطعك تبدّلهم'],
  },
};

interface SpellsProps {
  magic: WizardMagic;
  seat: Seat;
  enabled: boolean;
  chosen: WizardSpell | null;
  choose(spell: WizardSpell | null): void;
}

/** The three spells with the casts that are left, and what to do with the chosen one. */
export function Spells({ magic, seat, enabled, chosen, choose }: SpellsProps) {
  const { copy, pick } = useArcadeCopy();
  const panel = usePanel();
  const ink = useInk();
  // `spellOnly` counts only while this player may act, so the message never shows on a disabled
  // row.
  const stuck = enabled && magic.spellOnly;
  // The hint of a chosen spell goes before the notice that no piece can move. With neither, this
  // is false and no text is drawn.
  const caption = chosen
    ? pick(SPELL_LOOKS[chosen].hint)
    : stuck && copy('No piece can move: cast a spell.', 'ما فيه قطعة تتحرك: ألقِ تعويذة.');
  return (
    <>
      <View style={styles.row}>
        {WIZARD_SPELLS.map((spell) => {
          const { icon, tint } = SPELL_LOOKS[spell];
          const charges = magic.charges[seat][spell];
          // A charge alone is not enough: with 2 charges but an empty target list the button stays
          // dimmed.
          const ready = enabled && charges > 0 && magic.targets[spell].length > 0;
          return (
            <Tap
              key={spell}
              role="button"
              disabled={!ready}
              selected={spell === chosen}
              onPress={() => choose(spell === chosen ? null : spell)}
              style={[
                styles.spell,
                panel,
                spell === chosen && { borderWidth: 2.5, borderColor: tint },
                !ready && styles.spent,
              ]}
            >
              <Icon name={icon} size={18} color={ink(tint)} />
              <Text numberOfLines={1} size={12} weight="bold" tone="fg">
                {`${pick(SPELL_NAMES[spell])} ×${charges}`}
              </Text>
            </Tap>
          );
        })}
      </View>
      <View style={styles.caption}>{!!caption && <Caption text={caption} />}</View>
    </>
  );
}

/**
 * The caption keeps its 20 points of height while empty, so the layout does not jump when a hint
 * appears.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  spell: { flex: 1, minHeight: 56, borderRadius: 12, alignItems: 'center', justifyContent: 'center', gap: 2 },
  spent: { opacity: 0.4 },
  caption: { minHeight: 20, alignItems: 'center' },
});
