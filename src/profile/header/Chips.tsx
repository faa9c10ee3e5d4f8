/*
 * Draws a profile's row of chips from the list that chipsOf builds, and remembers which of them
 * have been opened. The opened keys sit in one state array. The key 'favorites' has a double role
 * there: it is fed back into chipsOf, which then replaces the single summary chip by one chip per
 * favourite. For zodiac, house and console chips a key only decides whether the label stands
 * beside the picture. ChipPicture chooses that picture by the chip's kind.
 */
import { useState } from 'react';
import { type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { base64, utf8 } from '@/core/bytes';
import { toggled } from '@/core/toggled';
import { Icon } from '@/design/controls/Icon';
import { ConsoleIcon } from '@/design/icons/ConsoleIcon';
import { clearField } from '@/design/legible';
import { useMeasures } from '@/design/publication/store';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Art } from '@/platform/pictures/art';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import type { Profile } from '../profile';
import { type Chip, chipsOf } from './facts';
import { profileArt } from './profileArt';

/**
 * The keys are lower case, and the value type admits undefined, so a lookup has to cope with a
 * house that has no crest. Each path is written out because the bundler resolves require calls
 * from literal strings.
 */
const CRESTS: Record<string, ImageSourcePropType | undefined> = {
  gryffindor: require('../../../assets/marks/gryffindor.png'),
  hufflepuff: require('../../../assets/marks/hufflepuff.png'),
  ravenclaw: require('../../../assets/marks/ravenclaw.png'),
  slytherin: require('../../../assets/marks/slytherin.png'),
};

const useMeasure = () => useMeasures('people', 'item');

const ON_COLOR = '#FFFFFF';

/** Most chips are only a picture until they are tapped. */
export function Chips({ profile, now, crests }: { profile: Profile; now: number; crests: boolean }) {
  const measure = useMeasure();
  const theme = useZuiTheme();
  const [opened, setOpened] = useState<readonly string[]>([]);
  const chips = chipsOf(profile, now, theme.token('accent'), opened.includes('favorites'));
  // This return has to stay below the hooks: a profile that gains its first chip or loses its last
  // one would otherwise change their number between two renders.
  if (chips.length === 0) return null;

  const toggle = (key: string) => setOpened(toggled(opened, key));
  const pill = {
    minHeight: measure('frameMinHeight'),
    paddingHorizontal: measure('paddingHorizontal'),
    paddingVertical: measure('paddingVertical'),
  };
  return (
    <View style={[styles.row, { gap: measure('spacing'), paddingTop: measure('paddingTop') }]}>
      {chips.map((chip) => {
        const { key, kind, label, color } = chip;
        // Consoles and favourites come without a colour and take the theme's own text and
        // background; coloured chips get white ink.
        const ink = color ? ON_COLOR : theme.token('fg');
        // A flair has nothing to unfold, so it takes no tap. A single favourite toggles the shared
        // key 'favorites' and not its own 'show', 'movie' or 'character', so a tap on one folds
        // the whole group back into the summary chip.
        const isFlair = kind === 'flair';
        return (
          <Tap
            key={key}
            role={isFlair ? undefined : 'button'}
            label={label}
            onPress={isFlair ? undefined : () => toggle(kind === 'favorite' ? 'favorites' : key)}
            style={[
              styles.chip,
              pill,
              { backgroundColor: color ? clearField(ON_COLOR, color) : theme.token('bg3') },
            ]}
          >
            <ChipPicture chip={chip} ink={ink} crests={crests} />
            {(isFlair || kind === 'favorite' || opened.includes(key)) && (
              <Text
                size={12}
                numberOfLines={key === 'character' ? 2 : 1}
                style={{ color: ink, flexShrink: 1 }}
              >
                {label}
              </Text>
            )}
          </Tap>
        );
      })}
    </View>
  );
}

const Drawing = ({ name }: { name: keyof typeof profileArt }) => (
  <Picture
    uri={`data:image/svg+xml;base64,${base64(utf8(profileArt[name]))}`}
    fit="contain"
    style={styles.drawing}
  />
);

function ChipPicture({ chip, ink, crests }: { chip: Chip; ink: string; crests: boolean }) {
  switch (chip.kind) {
    case 'zodiac':
      return <Drawing name={chip.sign} />;
    case 'house': {
      // chipsOf capitalises the label, so 'Gryffindor' has to go back to 'gryffindor' to be found.
      // Without permission for crests, or without a match, the hat is drawn.
      const crest = crests && CRESTS[chip.label.toLowerCase()];
      return crest ? (
        <Art source={crest} width={18} height={14} color={ink} />
      ) : (
        <Drawing name="sortingHat" />
      );
    }
    case 'console':
      return <ConsoleIcon name={chip.label} size={16} color={ink} />;
    case 'flair':
      return null;
    // Only 'favorite' and 'favorites' are left here, and both carry an icon. A new kind without
    // one fails the type check on this line.
    default:
      return <Icon name={chip.icon} size={13} color={ink} />;
  }
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', alignSelf: 'stretch' },
  chip: { flexDirection: 'row', alignItems: 'center', gap: 5, maxWidth: '100%', borderRadius: 16 },
  drawing: { width: 14, height: 14 },
});
