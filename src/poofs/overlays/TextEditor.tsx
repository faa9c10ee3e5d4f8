/*
 * Edits one text over the photo: its words, size, look, colour, backdrop and alignment. The draft
 * belongs to the caller; each control sends back a whole new draft and is drawn again from what
 * returns. Only the hex field keeps something of its own, since a half-typed colour is no colour
 * yet. Most controls give the focus back to the text field afterwards, so that the keyboard stays.
 * Done, delete and a tap beside the controls all end in the same finishing call.
 */
import { type Ref, useContext, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Field } from '@/design/controls/Field';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { TextSettingsContext } from '@/design/textSettings';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { Tap } from '@/platform/touch/tap';
import { ChoiceStrip } from '../chrome/ChoiceStrip';
import { PoofDone, PoofRoundButton, TopRow, useChromeTop } from '../chrome/controls';
import { following } from '../chrome/rail';
import { ALIGNMENTS, hexDigits, type TextDraft } from './overlays';
import { PoofSwatches } from './PoofSwatches';
import { PoofTextSize } from './PoofTextSize';
import { lookFont, TEXT_BACKDROP, TEXT_LOOKS } from './textLooks';

/**
 * Looked up by the draft's alignment, so a further alignment needs an icon here too.
 */
const ALIGN_ICONS = {
  center: 'reorder-two-outline',
  left: 'reorder-three-outline',
  right: 'reorder-four-outline',
} as const;

interface TextEditorProps {
  /**
   * Without an id the text is not on the photo yet, and the delete button is left out.
   */
  draft: TextDraft;
  onChange(draft: TextDraft): void;
  onFinish(draft: TextDraft): void;
}

/** Where a text on the photo is written and given its look. */
export function TextEditor({ draft, onChange, onFinish }: TextEditorProps) {
  const { copy } = useCopy();
  const field = useRef<TextInput>(null);
  // Null means that the hex field is closed. Otherwise it holds what is typed, which may be fewer
  // than six digits.
  const [hex, setHex] = useState<string | null>(null);
  // A long text stays clear of the buttons at the top.
  const paddingTop = useChromeTop() + 48;
  // An inset of 34 is taken as it is; without one, 10 remain.
  const paddingBottom = Math.max(10, useSafeAreaInsets().bottom);
  const finish = () => onFinish(draft);

  /** In a browser the pressed control would take the keyboard away. */
  function restyle(change: Partial<TextDraft>) {
    // The change is laid over the present draft, so a control names only what it alters and the
    // text stays.
    onChange({ ...draft, ...change });
    field.current?.focus();
  }

  function typeHex(typed: string) {
    const digits = hexDigits(typed);
    // The field shows the digits that were kept and not the raw typing.
    setHex(digits);
    // Four digits such as FF00 leave the colour alone, and FF0000 sets #FF0000. This does not go
    // through restyle, which would move the focus out of the hex field in the middle of typing.
    if (digits.length === 6) onChange({ ...draft, color: `#${digits}` });
  }

  // The scrim lies lowest, and the layers above let touches through wherever they have no control,
  // so a tap on an empty spot finishes. The top row stands outside the keyboard layer and
  // therefore does not move with it.
  return (
    <>
      <Tap
        role="button"
        label={copy('Finish editing text', 'أنهِ تحرير النص')}
        onPress={finish}
        style={styles.scrim}
      />
      <KeyboardAvoider style={styles.layer}>
        <View style={[styles.middle, { paddingTop }]}>
          <GrowingField ref={field} draft={draft} onText={(text) => onChange({ ...draft, text })} />
          <PoofTextSize
            label={copy('Text size', 'حجم النص')}
            value={draft.size}
            onChange={(size) => onChange({ ...draft, size })}
            onRelease={() => field.current?.focus()}
          />
        </View>
        <View style={[styles.bottom, { paddingBottom }]}>
          <LookChips chosen={draft.look} onChoose={(look) => restyle({ look })} />
          {hex !== null && (
            <Field
              aria-label={copy('Custom text color in hex', 'لون النص المخصص بالرمز السداسي')}
              placeholder="RRGGBB"
              placeholderTextColor="#FFFFFF99"
              autoCapitalize="characters"
              autoCorrect={false}
              value={hex}
              onChangeText={typeHex}
              style={styles.hex}
            />
          )}
          <View style={styles.tools}>
            <PoofSwatches color={draft.color} onChange={(color) => restyle({ color })} />
            <Tap
              role="button"
              label={copy('Custom text color', 'لون نص مخصص')}
              expanded={hex !== null}
              onPress={() => setHex(hex === null ? draft.color.slice(1) : null)}
              style={styles.tool}
            >
              <Icon name="color-palette-outline" size={19} color="#FFFFFF" />
            </Tap>
            <Tap
              role="button"
              label={copy('Dark text backdrop', 'خلفية داكنة للنص')}
              selected={draft.hasPill}
              onPress={() => restyle({ hasPill: !draft.hasPill })}
              style={[styles.tool, draft.hasPill && styles.toolOn]}
            >
              <Text size={14} weight="bold" style={draft.hasPill ? styles.black : styles.white}>
                Aa
              </Text>
            </Tap>
            <Tap
              role="button"
              label={copy('Change text alignment', 'غيّر محاذاة النص')}
              onPress={() => restyle({ align: following(ALIGNMENTS, draft.align) })}
              style={styles.tool}
            >
              <Icon name={ALIGN_ICONS[draft.align]} size={22} color="#FFFFFF" />
            </Tap>
          </View>
        </View>
      </KeyboardAvoider>
      <TopRow>
        {draft.id !== undefined && (
          <PoofRoundButton
            icon="trash-outline"
            label={copy('Delete text', 'احذف النص')}
            onPress={() => onFinish({ ...draft, text: '' })}
          />
        )}
        <PoofDone onPress={finish} />
      </TopRow>
    </>
  );
}

/**
 * The ref goes on to the inner input, through which the editor returns the focus after a change of
 * style.
 */
interface GrowingFieldProps {
  ref: Ref<TextInput>;
  draft: TextDraft;
  onText(text: string): void;
}

/** A browser's field does not grow with its text, so an unseen copy of the text gives it its size. */
function GrowingField({
  ref,
  draft: { text, color, hasPill, size, look, align },
  onText,
}: GrowingFieldProps) {
  // The copy and the field have to break their lines alike. Font, padding and placeholder are
  // therefore shared, and a change to one of them alone would cut the text off or leave a gap.
  const { copy } = useCopy();
  const { appFont, textScale } = useContext(TextSettingsContext);
  // Also measured by the copy, so that an empty field is large enough for it.
  const placeholder = copy('Type something…', 'اكتب شيئًا…');
  const face = lookFont(look, size, appFont);
  // Given to both explicitly, as their own default line heights could differ and the error would
  // grow with each line.
  const lineHeight = face.fontSize * 1.4;
  // The text scale is multiplied in for the field only, while the copy gets the plain sizes. Size
  // 20 at a scale of 1.5 gives the field 30, with lines of 28 * 1.5 = 42.
  const scaled = { fontSize: face.fontSize * textScale, lineHeight: lineHeight * textScale };
  // The copy stays in the layout at opacity 0 and sets the size, and the field is stretched over
  // it. The space at the copy's end gives a last empty line its height after a line break, and
  // leaves room for the cursor.
  return (
    <View style={[styles.box, (hasPill || TEXT_LOOKS[look].isBar) && styles.backdrop]}>
      <Text
        aria-hidden
        preserveFont
        preserveWeight
        style={[face, styles.inner, styles.unseen, { lineHeight }]}
      >
        {`${text || placeholder}\u00a0`}
      </Text>
      <Field
        ref={ref}
        multiline
        autoFocus
        maxLength={100}
        aria-label={copy('Text on the photo', 'النص على الصورة')}
        placeholder={placeholder}
        placeholderTextColor="#FFFFFFB3"
        value={text}
        onChangeText={onText}
        style={[face, scaled, styles.inner, styles.field, { color, textAlign: align }]}
      />
    </View>
  );
}

/**
 * A look is known by its index in the list, in the draft as well as here, so moving an entry would
 * change the look of texts that hold its number. The English name is the key and has to be unique.
 */
function LookChips({ chosen, onChoose }: { chosen: number; onChoose(look: number): void }) {
  const { pick } = useCopy();
  const { appFont } = useContext(TextSettingsContext);
  // Each chip is written in its own look at size 14, whatever the size of the draft, so that the
  // row keeps its height.
  return (
    <ChoiceStrip chosen={chosen} style={styles.chips}>
      {TEXT_LOOKS.map(({ name }, look) => (
        <Tap
          key={name[0]}
          role="button"
          selected={look === chosen}
          onPress={() => onChoose(look)}
          style={[styles.chip, look === chosen && styles.chosenChip]}
        >
          <Text preserveFont preserveWeight style={[lookFont(look, 14, appFont), styles.white]}>
            {pick(name)}
          </Text>
        </Tap>
      ))}
    </ChoiceStrip>
  );
}

/**
 * The layers that cover the screen are box-none; with their own touches they would hide the scrim.
 * The field's minimum height is set to 0, as it has to follow the copy beneath it and nothing
 * else.
 */
const styles = StyleSheet.create({
  scrim: { ...StyleSheet.absoluteFill, backgroundColor: '#0000008C' },
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  middle: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 24,
    pointerEvents: 'box-none',
  },
  box: { minWidth: '62%', maxWidth: '100%', flexShrink: 1, borderRadius: 12, overflow: 'hidden' },
  backdrop: { backgroundColor: TEXT_BACKDROP },
  inner: { paddingHorizontal: 12, paddingVertical: 6 },
  unseen: { opacity: 0 },
  field: { ...StyleSheet.absoluteFill, minHeight: 0, outlineWidth: 0, backgroundColor: 'transparent' },
  bottom: { gap: 8, paddingHorizontal: 16 },
  chips: { gap: 6 },
  chip: {
    minHeight: 40,
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: '#FFFFFF22',
  },
  chosenChip: { borderColor: '#FFFFFF' },
  hex: {
    minHeight: 44,
    paddingVertical: 8,
    borderRadius: 16,
    fontSize: 14,
    color: '#FFFFFF',
    backgroundColor: '#000000A6',
  },
  tools: { flexDirection: 'row', flexWrap: 'wrap', gap: 4 },
  tool: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#FFFFFF33',
  },
  toolOn: { backgroundColor: '#FFFFFF' },
  white: { color: '#FFFFFF' },
  black: { color: '#000000' },
});
