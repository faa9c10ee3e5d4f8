/*
 * Draws a sheet with one row for each audience in options and reports the tapped one through
 * onSelect. It keeps no choice of its own: value comes from the caller and decides which row has
 * the checkmark, so a tap marks nothing until the caller passes the new value back. Labels and
 * icons come from AUDIENCE_PRESENTATION, the colours of gender audiences from genderMark.
 */
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useCopy } from '@/design/copy';
import type { Pair } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { PostAudience } from '@/timeline/post';
import { AUDIENCE_PRESENTATION, genderMark } from './audiences';

export interface AudiencePickerProps {
  visible: boolean;
  onDismiss(): void;
  /**
   * Rows keep this order, and an audience serves as its row's key, so none may occur twice.
   */
  options: readonly PostAudience[];
  value?: PostAudience;
  /** The sheet stays open: closing it is the caller's. */
  onSelect(audience: PostAudience): void;
  disabled?: boolean;
  disabledAudience?: PostAudience;
  lockLabel?: Pair;
}

/**
 * A gender audience has its own colour and a smaller icon, drawn twice when it is public: two of
 * 15 just fill the 30 of styles.icon. Others get one of 20 in the accent colour, centred in the
 * same width, so that the labels line up.
 */
export function AudienceIcon({ audience }: { audience: PostAudience }) {
  const theme = useZuiTheme();
  const gender = genderMark(audience);
  const [, , name] = AUDIENCE_PRESENTATION[audience];
  const icon = (
    <Icon name={name} size={gender ? 15 : 20} color={gender?.color ?? theme.token('accent-ink')} />
  );
  return (
    <View style={styles.icon}>
      {icon}
      {gender?.isPublic && icon}
    </View>
  );
}

export function AudiencePicker(props: AudiencePickerProps) {
  const { visible, onDismiss, options, value, onSelect, lockLabel } = props;
  const theme = useZuiTheme();
  const { copy, pick } = useCopy();
  const { height } = useWindowDimensions();
  return (
    <ZuiSheet visible={visible} onDismiss={onDismiss} title={copy('Who can see it', 'مين يقدر يشوفه')}>
      <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={{ maxHeight: height / 2 }}>
        {options.map((audience, index) => {
          const [en, ar] = AUDIENCE_PRESENTATION[audience];
          // One audience can be barred while the others stay open to choice. A barred row that is
          // also the value keeps its checkmark.
          const disabled = props.disabled || audience === props.disabledAudience;
          return (
            <Tap
              key={audience}
              role="button"
              selected={audience === value}
              disabled={disabled}
              onPress={() => onSelect(audience)}
              style={[
                styles.row,
                index < options.length - 1 && [styles.lined, { borderColor: theme.token('border') }],
                disabled && styles.dimmed,
              ]}
              pressedStyle={{ backgroundColor: theme.token('bg3') }}
            >
              <AudienceIcon audience={audience} />
              <Text size={16} tone="fg" style={styles.label}>
                {pick(audience === 'lock' && lockLabel ? lockLabel : [en, ar])}
              </Text>
              {audience === value && <Icon name="checkmark" size={20} color={theme.token('accent-ink')} />}
            </Tap>
          );
        })}
      </ScrollView>
    </ZuiSheet>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 48, paddingHorizontal: 4 },
  lined: { borderBottomWidth: StyleSheet.hairlineWidth },
  dimmed: { opacity: 0.4 },
  icon: { width: 30, flexDirection: 'row', justifyContent: 'center' },
  label: { flex: 1, textAlign: 'left' },
});
