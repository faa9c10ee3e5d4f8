/*
 * Lays out the bottom of the editor: the strip of looks, the caption, the audience and the button
 * that posts. The values come from the parent and every change goes back to it, so this part holds
 * nothing that could be lost when it is drawn anew. It rises with the keyboard and reports its
 * height and the caption's focus, which lets the parent arrange the rest around it. While a post
 * is under way, its controls are locked but stay in view.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Field } from '@/design/controls/Field';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Spinner } from '@/design/states/Spinner';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { dismissKeyboard, KeyboardAvoider } from '@/platform/keys/keyboard';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { Gradient } from '@/platform/views/gradient';
import { type BoofAudience, LONGEST_CAPTION } from '../boof';
import { ChoiceStrip } from '../chrome/ChoiceStrip';
import { AUDIENCE_LABELS } from './AudienceSheets';
import { poofFilters } from './looks';
import type { Look } from './useLook';

/**
 * From clear to three quarters black, laid behind the controls so that white words can be read on
 * a bright photo.
 */
const SHADE = ['rgba(0,0,0,0)', 'rgba(0,0,0,0.75)'];

interface EditorFooterProps {
  look: Look;
  caption: string;
  audience: BoofAudience;
  /** How many people have been picked. */
  picked: number;
  /** The audience's sheet is open. */
  choosing: boolean;
  posting: boolean;
  onCaption(caption: string): void;
  /**
   * Called with true on focus and false on blur, so the parent hears of both ends of the typing.
   */
  onCaptionFocus(focused: boolean): void;
  onAudience(): void;
  onPost(): void;
  /**
   * The whole footer is measured, with its bottom padding, and reported again when the strip of
   * looks comes or goes.
   */
  onHeight(height: number): void;
}

export function EditorFooter({
  look,
  caption,
  audience,
  picked,
  choosing,
  posting,
  ...on
}: EditorFooterProps) {
  const { copy, pick } = useCopy();
  const theme = useZuiTheme();
  // A bottom inset of 34 gives 42. Without an inset the sum is only 8, and the least value of 12
  // applies.
  const paddingBottom = Math.max(12, useSafeAreaInsets().bottom + 8);
  const isPicked = audience === 'lock';
  // Picking by hand needs at least one person, or the Poof would have nobody to go to. With 'lock'
  // and 0 picked the button is dimmed and dead; with 'friends' and 0 picked it works as soon as
  // the look is ready.
  const canPost = look.ready && (!isPicked || picked > 0);
  // The layer covers the whole editor but lets touches through, so the photo above the footer
  // still gets them. The post button dims only when something is lacking: during posting it is
  // disabled yet keeps its full colour, because the spinner shows the reason.
  return (
    <KeyboardAvoider style={styles.layer}>
      <View
        onLayout={({ nativeEvent }) => on.onHeight(nativeEvent.layout.height)}
        style={[styles.footer, { paddingBottom }]}
      >
        <Gradient colors={SHADE} style={styles.shade} />
        {look.stripShown && <LookStrip look={look} disabled={posting} />}
        <Field
          aria-label={copy('Caption', 'الوصف')}
          placeholder={copy('Add a caption…', 'أضف وصف…')}
          placeholderTextColor="#FFFFFFB3"
          value={caption}
          maxLength={LONGEST_CAPTION}
          readOnly={posting}
          onChangeText={on.onCaption}
          onFocus={() => on.onCaptionFocus(true)}
          onBlur={() => on.onCaptionFocus(false)}
          style={styles.caption}
        />
        <View style={styles.row}>
          <Tap
            role="button"
            expanded={choosing}
            disabled={posting}
            onPress={() => {
              // Comes before the sheet is asked for, so that the sheet does not have to open over
              // a caption that is still being typed.
              dismissKeyboard();
              on.onAudience();
            }}
            style={[styles.pill, styles.audience]}
          >
            <Icon name="people" size={16} color="#FFFFFF" />
            <Text
              numberOfLines={1}
              adjustsFontSizeToFit
              minimumFontScale={0.7}
              size={14}
              weight="semibold"
              style={styles.words}
            >
              {pick(AUDIENCE_LABELS[audience]) + (isPicked && picked > 0 ? ` (${picked})` : '')}
            </Text>
            <Icon name="chevron-up" size={13} color="#FFFFFF" />
          </Tap>
          <Tap
            role="button"
            disabled={!canPost || posting}
            onPress={on.onPost}
            style={[
              styles.pill,
              { backgroundColor: theme.token('accent'), opacity: canPost || posting ? 1 : 0.55 },
            ]}
          >
            {posting ? (
              <Spinner size="small" color={theme.token('on-accent')} />
            ) : (
              <Icon name="sparkles" size={17} color={theme.token('on-accent')} />
            )}
            <Text size={15} weight="bold" tone="on-accent" style={styles.label}>
              {copy('Poof it', 'أرسل بوف')}
            </Text>
          </Tap>
        </View>
      </View>
    </KeyboardAvoider>
  );
}

/**
 * Positions tie everything together: the same index stands for a filter, its preview and the
 * choice, so previews must keep the order of `poofFilters`. A preview that is not there yet is
 * replaced by the look's current image. The first entry is read aloud as the original whatever its
 * label says. Labels are also the keys, so no two filters may share one.
 */
function LookStrip({ look, disabled }: { look: Look; disabled: boolean }) {
  const { copy } = useCopy();
  return (
    <ChoiceStrip chosen={look.index} style={styles.strip}>
      {poofFilters.map(({ label, arabic }, index) => (
        <Tap
          key={label}
          role="button"
          label={index === 0 ? copy('Original', 'الأصلي') : copy(label, arabic)}
          selected={index === look.index}
          disabled={disabled}
          onPress={() => look.choose(index)}
          style={[styles.thumbnail, index === look.index && styles.chosen]}
        >
          <Picture uncached uri={look.previews[index] ?? look.image} style={styles.preview} />
        </Tap>
      ))}
    </ChoiceStrip>
  );
}

/**
 * Shared by the caption and the audience button, so that the two look like one set.
 */
const SMOKE = 'rgba(0,0,0,0.55)';

/**
 * The chosen thumbnail gets a thicker border but no other size: borders lie inside the 48 points,
 * so the picture shrinks from 46 to 42 and the places measured by the strip stay right.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, justifyContent: 'flex-end', pointerEvents: 'box-none' },
  footer: { gap: 10, paddingHorizontal: 14, paddingTop: 26, pointerEvents: 'box-none' },
  shade: { ...StyleSheet.absoluteFill, zIndex: -1, pointerEvents: 'none' },
  caption: {
    minHeight: 46,
    paddingVertical: 8,
    paddingHorizontal: 16,
    borderRadius: 28,
    color: '#FFFFFF',
    backgroundColor: SMOKE,
  },
  row: { flexDirection: 'row', justifyContent: 'space-between', gap: 10 },
  pill: {
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingHorizontal: 14,
    borderRadius: 28,
  },
  audience: { flexShrink: 1, backgroundColor: SMOKE },
  label: { flexShrink: 1 },
  words: { flexShrink: 1, color: '#FFFFFF' },
  // The unfolded rail reaches down over the strip's end.
  strip: { gap: 8, paddingRight: 36 },
  thumbnail: {
    width: 48,
    height: 48,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: '#FFFFFF99',
    overflow: 'hidden',
  },
  chosen: { borderWidth: 3, borderColor: '#FFFFFF' },
  preview: { width: '100%', height: '100%' },
});
