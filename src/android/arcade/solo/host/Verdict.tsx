import { Text } from '@/design/Text';

/** The line under a board that tells how the game stands or has ended. */
export const Verdict = ({ text, size = 18 }: { text: string; size?: number }) => (
  <Text aria-live="polite" size={size} weight="bold" tone="fg" style={{ textAlign: 'center' }}>
    {text}
  </Text>
);
