import { Text } from '@/design/Text';

export const Status = ({ text }: { text: string }) => (
  <Text aria-live="polite" size={18} weight="bold" tone="fg" style={{ textAlign: 'center' }}>
    {text}
  </Text>
);
