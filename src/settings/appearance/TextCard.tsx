/*
 * Offers the app's font and text size. The chips and the size bar report a choice upwards,
 * TextCard starts the change and hands its promise to `attempt`, and the marks for what is chosen
 * are drawn from useAppearance. The size bar has a stop for each point between the two limits,
 * with a smaller and a larger step at its ends.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { TEXT_SIZE_MAX, TEXT_SIZE_MIN, useAppearance } from '@/design/appearance';
import { useHeldInPlace } from '@/design/controls/heldInPlace';
import { Icon, type IconName } from '@/design/controls/Icon';
import { PlainText } from '@/design/controls/PlainText';
import { well } from '@/design/controls/well';
import { useCopy } from '@/design/copy';
import { APP_FONT_OPTIONS, type AppFont } from '@/design/fonts';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Wrapped } from '../form/Choices';
import { Line, Note, SettingsCard } from '../form/rows';
import { useMirror } from '../mirror';

/**
 * The added 1 takes in both ends: limits of 12 and 15 would give the four stops 12, 13, 14 and 15.
 */
const STOPS = Array.from({ length: TEXT_SIZE_MAX - TEXT_SIZE_MIN + 1 }, (_, index) => TEXT_SIZE_MIN + index);

/**
 * The label takes the free width, which pushes the children, such as the current size, to the far
 * end of the row.
 */
function Heading({ glyph, label, children }: { glyph: IconName; label: string; children?: ReactNode }) {
  return (
    <View style={[styles.row, useMirror().row]}>
      <Icon name={glyph} size={17} color={useZuiTheme().token('fg2')} />
      <Line translate weight="semibold" style={styles.fill}>
        {label}
      </Line>
      {children}
    </View>
  );
}

function FontChips({ onChoose }: { onChoose(font: AppFont): void }) {
  const theme = useZuiTheme();
  const { appFont } = useAppearance();
  // Titles come in two languages from the options themselves, so the mirrored layout picks the
  // Arabic one here instead of having it translated.
  const { mirrored, row } = useMirror();
  const accent = theme.token('accent-ink');
  // Used in place of the well, not on top of it, so it has to bring its own border and background.
  const chosenLook = { borderWidth: 1.5, borderColor: accent, backgroundColor: theme.alpha('accent', 0.12) };
  return (
    <Wrapped>
      {APP_FONT_OPTIONS.map(({ id, titleEn, titleAr, previewFamily }) => (
        <Tap
          key={id}
          role="button"
          selected={id === appFont}
          onPress={() => onChoose(id)}
          style={[styles.font, row, id === appFont ? chosenLook : well(theme)]}
        >
          <Text
            preserveFont
            size={14}
            tone={id === appFont ? 'accent' : 'fg'}
            style={[styles.name, { fontFamily: previewFamily }]}
          >
            {mirrored ? titleAr : titleEn}
          </Text>
          {id === appFont && <Icon name="checkmark-circle" size={16} color={accent} />}
        </Tap>
      ))}
    </Wrapped>
  );
}

function SizeBar({ onChoose }: { onChoose(points: number): void }) {
  const theme = useZuiTheme();
  const { textSize } = useAppearance();
  const { row } = useMirror();
  // The ref and the wrapper belong together: the ref sits on the bar, and steps and stops alike
  // must call `choose`. Calling `onChoose` directly would bypass the hook just when a new text
  // size changes the heights on the page.
  const { view, holding } = useHeldInPlace(textSize);
  const choose = holding(onChoose);
  // `fontSize` is only how large the letter A on the button is drawn; `to` is the size that a
  // press chooses.
  const step = (label: string, fontSize: number, to: number) => {
    // Keeps the steps within the limits. Were the smallest stop 12, then at 12 the smaller step
    // would aim for 11, which is no stop, and be disabled. A current size between two stops, such
    // as 14.5, would disable both steps.
    const disabled = !STOPS.includes(to);
    return (
      <Tap role="button" label={label} disabled={disabled} onPress={() => choose(to)} style={styles.step}>
        <PlainText style={{ fontSize, fontWeight: '600', color: theme.token(disabled ? 'fg3' : 'fg') }}>
          A
        </PlainText>
      </Tap>
    );
  };
  // Bars are filled up to and including the current size: at 15, the stops 13, 14 and 15 are
  // filled and 16 is not. Only the stop equal to the size bears the knob, and it is raised because
  // the knob can be wider than its stop and would be covered by the next one.
  return (
    <View ref={view} style={[styles.sizes, row]}>
      {step('Smaller text', 13, textSize - 1)}
      {STOPS.map((size) => (
        <Tap
          key={size}
          role="slider"
          label={`${size} pt`}
          value={textSize}
          onPress={() => choose(size)}
          style={[styles.stop, size === textSize && styles.raised]}
        >
          <View
            style={[styles.bar, size <= textSize ? { backgroundColor: theme.token('accent') } : well(theme)]}
          />
          {size === textSize && <View style={[styles.knob, { borderColor: theme.token('border2') }]} />}
        </Tap>
      ))}
      {step('Larger text', 21, textSize + 1)}
    </View>
  );
}

/** The font and the size of every text. `attempt` is given each change while it is being stored. */
export function TextCard({ attempt }: { attempt(change: Promise<void>): void }) {
  const { copy } = useCopy();
  // The setters return promises that are not awaited here. `attempt` must deal with a failure.
  const { textSize, setTextSize, setAppFont } = useAppearance();
  return (
    <SettingsCard title="Text">
      <Line size={16}>
        {copy('With great power, comes great responsibility', 'إذا حبيبك عسل لا تلحسه كله')}
      </Line>
      <Note translate tone="quiet">
        Messages, labels, and headings scale with this size.
      </Note>
      <Heading glyph="text" label="Font" />
      <FontChips onChoose={(font) => attempt(setAppFont(font))} />
      <View style={[styles.separator, { backgroundColor: useZuiTheme().token('border') }]} />
      <Heading glyph="text-outline" label="Text size">
        <Note>{`${textSize} pt`}</Note>
      </Heading>
      <SizeBar onChoose={(points) => attempt(setTextSize(points))} />
    </SettingsCard>
  );
}

/**
 * With a basis of 45% two font chips fit on a line and a third does not; growing then fills what
 * is left, so a last odd chip takes the whole line. The knob is absolute so that it adds nothing
 * to the layout, and the centering of its stop places it over the bar.
 */
const styles = StyleSheet.create({
  row: { alignItems: 'center', gap: 8 },
  fill: { flex: 1 },
  font: {
    // Whatever stands in them: the tick would else move the chip beside it.
    flexBasis: '45%',
    flexGrow: 1,
    minHeight: 44,
    paddingHorizontal: 10,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
  },
  name: { flexShrink: 1 },
  separator: { height: 1 },
  sizes: { alignItems: 'center' },
  step: { width: 36, height: 44, alignItems: 'center', justifyContent: 'center' },
  stop: { flex: 1, height: 30, alignItems: 'center', justifyContent: 'center' },
  raised: { zIndex: 1 },
  bar: { alignSelf: 'stretch', height: 5, marginHorizontal: 1, borderRadius: 3 },
  knob: {
    position: 'absolute',
    width: 24,
    height: 18,
    borderRadius: 9,
    borderWidth: 1,
    backgroundColor: '#FFFFFF',
    boxShadow: '0px 1px 3px rgba(0,0,0,0.25)',
  },
});
