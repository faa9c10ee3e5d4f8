/*
 * Draws the three inputs of the sign-in forms, each with its own label, keyboard and autofill
 * kind. The typed text and its setter come from the caller, so nothing is held here. The caller's
 * props are spread last and win over a preset of the same name.
 */
import type { TextInputProps } from 'react-native';
import { Field } from '@/design/controls/Field';
import { typesOn } from '@/platform/keys/enterSends';

type Typed = Required<Pick<TextInputProps, 'value' | 'onChangeText'>>;
/**
 * The go key of the keyboard sends the form from these fields, so a submit handler is required.
 */
type Submitted = Typed & Required<Pick<TextInputProps, 'onSubmitEditing'>>;

/** At its edge the mark of the focused field would run into the ground, which has the same red. */
const focusInside = { outlineOffset: -5 };

export function IdentifierField({ email, ...typed }: Typed & { email: boolean }) {
  const label = email ? 'Email address' : 'Username or email';
  return (
    <Field
      accessibilityLabel={label}
      placeholder={label}
      keyboardType={email ? 'email-address' : 'default'}
      autoCapitalize="none"
      autoCorrect={false}
      autoComplete="username"
      style={focusInside}
      {...typed}
    />
  );
}

export function PasswordField(typed: Submitted) {
  return (
    <Field
      accessibilityLabel="Password"
      placeholder="Password"
      secureTextEntry
      autoComplete="current-password"
      returnKeyType="go"
      {...typesOn()}
      style={focusInside}
      {...typed}
    />
  );
}

/**
 * `autoFocus` works on mounting only: where one code stage follows another, the caller has to give
 * a new key.
 */
export function CodeField(typed: Submitted) {
  return (
    <Field
      accessibilityLabel="Verification code"
      placeholder="Code"
      keyboardType="number-pad"
      autoComplete="one-time-code"
      autoFocus
      returnKeyType="go"
      {...typesOn()}
      style={focusInside}
      {...typed}
    />
  );
}
