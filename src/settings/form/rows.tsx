import type { ReactNode } from 'react';
import {
  type KeyboardTypeOptions,
  StyleSheet,
  type TextInputProps,
  type TextStyle,
  View,
} from 'react-native';
import { useAppearance } from '@/design/appearance';
import { ZuiCard, type ZuiCardProps } from '@/design/controls/Card';
import { Field } from '@/design/controls/Field';
import { useCopy } from '@/design/copy';
import { resolveFontFamily } from '@/design/fonts';
import { SwitchRow, type SwitchRowProps } from '@/design/forms/Switch';
import { translated } from '@/design/publication/store';
import { inReadersLanguage } from '@/design/readersLanguage';
import { Text, type TextProps } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { PIN_AUTOFILL } from '@/platform/text/pinAutofill';
import type { ProfileSwitchName, SettingsCommand } from '../accountSettings';
import { useMirror } from '../mirror';
import type { SettingsForm } from './useSettingsForm';

/** One weight of the reader's font, for the controls that would take the system's. */
export function useFace(family: 'SourceSansSemibold' | 'SourceSansBold'): TextStyle {
  return { fontFamily: resolveFontFamily(useAppearance().appFont, family), fontWeight: 'normal' };
}

export function SettingsCard(props: ZuiCardProps) {
  const { mirrored, text } = useMirror();
  const face = useFace('SourceSansBold');
  const { token } = useZuiTheme();
  // Spaced letters would tear Arabic words apart.
  return (
    <ZuiCard
      outlined
      {...props}
      titleStyle={[face, text, { color: token('quiet') }, mirrored && { letterSpacing: 0 }]}
    />
  );
}

/** A line of a card, on the side where reading begins. */
export function Line({ style, ...props }: TextProps) {
  return <Text size={15} tone="fg" {...props} style={[useMirror().text, style]} />;
}

export const Note = (props: TextProps) => <Line size={13} tone="quiet" {...props} />;

interface RepeatedNoteProps {
  typed: string;
  again?: string;
  /** Why what was typed could not be taken, if it could not. */
  refusal: string | false;
}

/** Says under a button why it rests: of two secret fields the dots do not show it. */
export function RepeatedNote({ typed, again, refusal }: RepeatedNoteProps) {
  const { copy } = useCopy();
  if (!again || (!refusal && typed === again)) return null;
  return (
    <Note accessibilityLiveRegion="polite">
      {refusal
        ? inReadersLanguage(refusal)
        : copy('Both fields have to hold the same.', 'لازم يكون المكتوب في الحقلين نفسه.')}
    </Note>
  );
}

interface LabelledProps {
  label: string;
  /** Of a control that says the same name itself. */
  silent?: boolean;
  children: ReactNode;
}

/** Stands above a field or a group of choices. */
export function Labelled({ label, silent, children }: LabelledProps) {
  return (
    <View style={styles.labelled}>
      <Line translate aria-hidden={silent} size={13} weight="semibold" tone="quiet">
        {label}
      </Line>
      {children}
    </View>
  );
}

const KEYBOARDS: Record<string, KeyboardTypeOptions> = {
  birthDate: 'numbers-and-punctuation',
  emailCode: 'numbers-and-punctuation',
  phoneNumber: 'phone-pad',
  pin: 'number-pad',
  pinAgain: 'number-pad',
  oldPin: 'number-pad',
  newPin: 'number-pad',
  newPinAgain: 'number-pad',
  email: 'email-address',
};

/** A password manager would put the account's password in place of a PIN, and keep the PIN as the account's password. */
const PASSWORDS: Record<string, TextInputProps['autoComplete']> = {
  currentPassword: 'current-password',
  newPassword: 'new-password',
  repeatPassword: 'new-password',
};

interface TextRowProps {
  form: Pick<SettingsForm, 'edits' | 'edit'>;
  /** Its key among the page's edits. */
  name: string;
  label: string;
  stored?: string;
  secret?: boolean;
  multiline?: boolean;
}

export function TextRow({ form, name, label, stored, secret = false, multiline = false }: TextRowProps) {
  const { text } = useMirror();
  return (
    <Labelled silent label={label}>
      <Field
        aria-label={label}
        placeholder={label}
        value={form.edits[name] ?? stored ?? ''}
        onChangeText={(typed) => form.edit(name, typed, stored ?? '')}
        secureTextEntry={secret}
        multiline={multiline}
        autoCapitalize={secret || name.includes('email') ? 'none' : 'sentences'}
        keyboardType={KEYBOARDS[name]}
        autoComplete={secret ? (PASSWORDS[name] ?? PIN_AUTOFILL) : undefined}
        style={[text, multiline && styles.lines]}
      />
    </Labelled>
  );
}

/** A switch whose English label is looked up. */
export function ToggleRow({ label, detail, ...props }: SwitchRowProps) {
  const { locale } = useAppearance();
  return (
    <SwitchRow
      {...props}
      size={15}
      mirrored={useMirror().mirrored}
      label={translated(label, locale)}
      detail={detail && translated(detail, locale)}
    />
  );
}

interface SavedSwitchProps {
  form: SettingsForm;
  label: string;
  value: boolean;
  command(value: boolean): SettingsCommand;
  disabled?: boolean;
}

/** A switch of the account: it moves once the server has agreed. */
export const SavedSwitch = ({ form, command, disabled = false, ...props }: SavedSwitchProps) => (
  <ToggleRow {...props} disabled={disabled || form.busy} onChange={(value) => form.save(command(value))} />
);

/** A switch that is one field of the profile. */
export const ProfileSwitch = ({
  name,
  ...props
}: Omit<SavedSwitchProps, 'command'> & { name: ProfileSwitchName }) => (
  <SavedSwitch {...props} command={(value) => ({ action: 'profile', input: { [name]: value } })} />
);

const styles = StyleSheet.create({
  labelled: { gap: 6 },
  lines: { minHeight: 104, textAlignVertical: 'top' },
});
