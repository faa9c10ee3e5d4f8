/*
 * Shared pieces of the sign-in screen: two kinds of text link, and the white rounded backing that
 * lies behind its main buttons.
 */
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';

/**
 * The hidden overflow cuts the button to the round corners. `as const` keeps 'hidden' a literal,
 * which the style type asks for.
 */
export const ACCENT_BACKING = { backgroundColor: '#ffffff', borderRadius: 28, overflow: 'hidden' } as const;

export function TextLink({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Tap role="button" onPress={onPress} style={{ minHeight: 40, justifyContent: 'center' }}>
      <Text size={14} style={{ color: '#ffffff', textAlign: 'center' }}>
        {label}
      </Text>
    </Tap>
  );
}

export function FooterLink({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Tap role="link" onPress={onPress} style={{ minHeight: 44, justifyContent: 'center' }}>
      <Text size={11.5} style={{ color: '#ffffff', textDecorationLine: 'underline' }}>
        {label}
      </Text>
    </Tap>
  );
}
