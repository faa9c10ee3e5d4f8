/*
 * Draws what a memorial profile shows: a dark label, and a card for each prayer with a button that
 * counts. prayerOf turns a card's name and the pronoun into the texts. Nothing is kept here:
 * counts and the reader's own mark come in with the memorial, and a press only hands the card's
 * name to onSay, so the cards change when the caller passes new values.
 */
import { StyleSheet, View } from 'react-native';
import { useCopy } from '@/design/copy';
import type { Pair } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { Memorial } from './prayerCards';

/**
 * The text and its meaning are shown alike to every reader; only the button is a pair that follows
 * the reader's language.
 */
interface Prayer {
  text: string;
  meaning: string;
  button: Pair;
}

const forHer: Prayer = {
  text: 'اللهم اغفر لها وارحمها\nوعافها واعفُ عنها',
  meaning: 'O Allah, forgive her and have mercy on her',
  button: ['I prayed for her', 'دعوت لها'],
};
const forHim: Prayer = {
  text: 'اللهم اغفر له وارحمه\nوعافه واعفُ عنه',
  meaning: 'O Allah, forgive him and have mercy on him',
  button: ['I prayed for him', 'دعوت له'],
};
const glorification: Prayer = {
  text: 'سبحان الله وبحمده\nسبحان الله العظيم',
  meaning: 'Glory and praise be to Allah, glory be to Allah the Almighty',
  button: ['I said it', 'سبّحت'],
};
const declaration: Prayer = {
  text: 'لا إله إلا الله',
  meaning: 'There is no god but Allah',
  button: ['I said it', 'قلتها'],
};

function prayerOf(card: string, pronoun?: string): Prayer {
  // Only this card depends on the pronoun. Anything but "her", a missing pronoun included, gives
  // the masculine form.
  if (card === 'forgive') return pronoun === 'her' ? forHer : forHim;
  // Any other name falls through to the declaration, so a new kind of card needs a case of its own
  // here.
  return card === 'tasbih' ? glorification : declaration;
}

export function MemorialLabel({ memorial }: { memorial: Memorial }) {
  // The English line is the same for everybody; only the Arabic one changes with the pronoun.
  const { copy } = useCopy();
  return (
    <View style={styles.label}>
      <View style={styles.diamond} />
      <Text size={12.5} weight="semibold" style={{ color: '#FFFFFF' }}>
        {copy('In loving memory', memorial.pronoun === 'her' ? 'رحمها الله' : 'رحمه الله')}
      </Text>
    </View>
  );
}

export interface MemorialCardsProps {
  memorial: Memorial;
  /**
   * Receives the card's name, such as "tasbih", not the prayer's text.
   */
  onSay: (card: string) => void;
}

/** Prayers for somebody who has died; a reader says each of them once. */
export function MemorialCards({ memorial, onSay }: MemorialCardsProps) {
  const { pick } = useCopy();
  const theme = useZuiTheme();
  // A card without the mark counts as not yet said. Once it is marked, its button is disabled and
  // dimmed, which keeps a reader to one. The name is also the key, so it must be unique within a
  // memorial.
  const cards = memorial.cards.map(({ card, count, mine = false }) => {
    const { text, meaning, button } = prayerOf(card, memorial.pronoun);
    return (
      <View key={card} style={[styles.card, { backgroundColor: theme.token('bg2') }]}>
        <Text size={17} weight="bold" tone="fg" style={styles.prayer}>
          {text}
        </Text>
        <Text size={11.5} tone="quiet" style={styles.meaning}>
          {meaning}
        </Text>
        <Tap
          role="button"
          disabled={mine}
          onPress={() => onSay(card)}
          style={[
            styles.button,
            { backgroundColor: theme.alpha('accent', 0x24 / 255), opacity: mine ? 0.7 : 1 },
          ]}
        >
          <Text size={13} weight="semibold" tone="accent">
            {`${pick(button)} · ${count.toLocaleString()}`}
          </Text>
        </Tap>
      </View>
    );
  });
  return <View style={styles.cards}>{cards}</View>;
}

/**
 * The diamond is a 9-point square turned by 45 degrees. Turning does not change its layout, so its
 * corners reach about 2 points into the gap and the padding on each side.
 */
const styles = StyleSheet.create({
  label: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    gap: 8,
    marginTop: 6,
    paddingVertical: 5,
    paddingHorizontal: 12,
    borderRadius: 999,
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  diamond: {
    width: 9,
    height: 9,
    backgroundColor: '#000000',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(255,255,255,0.4)',
    transform: [{ rotate: '45deg' }],
  },
  cards: { gap: 12, marginHorizontal: 12 },
  card: { alignItems: 'center', gap: 8, padding: 16, borderRadius: 18 },
  prayer: { lineHeight: 30, textAlign: 'center' },
  meaning: { textAlign: 'center' },
  button: { marginTop: 4, paddingVertical: 9, paddingHorizontal: 16, borderRadius: 999 },
});
