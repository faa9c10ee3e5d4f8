/*
 * Shows suggestions as a fan of posters with the title and details of the front one beneath. A
 * single index decides which is in front; swipes and presses on posters behind change it, and each
 * poster then glides to the offset and scale of its new distance from the front. A press on the
 * front poster opens its title instead. Presses go through the swipe handler, so that the end of a
 * drag does not count as one.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { dotted } from '@/core/dotted';
import { useElementValues, useMeasures } from '@/design/publication/store';
import { Text } from '@/design/Text';
import { Glide } from '@/platform/motion/animated';
import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { Tap } from '@/platform/touch/tap';
import { OWN_SIDE_SWIPES } from '@/platform/touch/touches';
import { Poster } from '../Poster';
import { titleRoute } from '../title/titleDocument';
import { useSideSwipe } from '../useSideSwipe';
import { kindName, stars } from '../words';
import { fanDistance, type SuggestionEntry } from './watchDesk';

const useMeasure = () => useMeasures('watch-desk', 'suggestionFan');

/** Those further back lie wholly behind others, and somebody may have put hundreds aside. */
const MOST_TO_A_SIDE = 4;

/** One suggestion in front, and the others fanned out behind it. There is at least one. */
export function SuggestionFan({ suggestions }: { suggestions: SuggestionEntry[] }) {
  const measure = useMeasure();
  const router = useRouter();
  const still = useReduceMotion();
  const [index, setIndex] = useState(0);
  const count = suggestions.length;
  // The index can outlive a longer list: 6 with only four suggestions left becomes 2, so `shown`
  // is always found.
  const front = index % count;
  // Adding the count before the remainder keeps a step back from going negative: from 0 of 5, a
  // step of -1 gives (0 - 1 + 5) % 5 = 4.
  const swipe = useSideSwipe(8, 30, (step) => setIndex((front + step + count) % count));
  const fan = useElementValues('poster-fan');
  const borderRadius = measure('cornerRadius');
  const shown = suggestions[front];
  return (
    <View style={{ gap: measure('spacing') }}>
      <View
        {...swipe.panHandlers}
        style={[styles.stage, OWN_SIDE_SWIPES, { height: measure('frameHeight') }]}
      >
        {suggestions.map(({ kind, id, title, posterPath }, place) => {
          // Signed: the sign tells the side, the size how many places back.
          const distance = fanDistance(place, front, count);
          if (Math.abs(distance) > MOST_TO_A_SIDE) return null;
          // Everything two or more places back shares one offset and scale. At distance -3 the
          // depth is 2, so the poster goes to -farOffset at farScale, and only its zIndex, count -
          // 3, puts it under the one at -2. The same depth picks the shadow, the hint and what a
          // press does.
          const depth = Math.min(Math.abs(distance), 2);
          return (
            <Glide
              key={`${kind}-${id}`}
              duration={still ? 0 : 240}
              to={{
                x: Math.sign(distance) * [0, fan.nearOffset, fan.farOffset][depth],
                scale: [1, fan.nearScale, fan.farScale][depth],
              }}
              style={[styles.place, { zIndex: count - Math.abs(distance) }]}
            >
              <Tap
                role="button"
                label={title}
                hint={depth ? 'Selects this suggestion' : 'Opens details'}
                onPress={swipe.unlessDragged(() =>
                  depth ? setIndex(place) : router.push(titleRoute(kind, id)),
                )}
                style={{
                  borderRadius,
                  boxShadow: `0px 8px 14px rgba(0,0,0,${depth ? fan.backShadow : fan.frontShadow})`,
                }}
              >
                <Poster
                  path={posterPath}
                  width={fan.posterWidth}
                  style={{ height: fan.posterHeight, borderRadius }}
                />
              </Tap>
            </Glide>
          );
        })}
      </View>
      <Text role="heading" size={26} weight="bold" tone="fg" style={styles.centered}>
        {shown.title}
      </Text>
      <Text size={15} tone="quiet" style={styles.centered}>
        {dotted(shown.year, kindName(shown.kind), stars(shown.rating))}
      </Text>
    </View>
  );
}

/**
 * Taken out of the flow, the posters all rest at the centre of the stage, from which their x
 * offsets are measured.
 */
const styles = StyleSheet.create({
  stage: { alignItems: 'center', justifyContent: 'center' },
  place: { position: 'absolute' },
  centered: { textAlign: 'center' },
});
