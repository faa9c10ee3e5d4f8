// biome-ignore lint/style/noRestrictedImports: this is the wrapper that others take
import { Text, type TextProps } from 'react-native';
import { directionProps } from '@/platform/text/textDirection';
import { isRightToLeft } from '../scripts';

const alignedRight = { textAlign: 'right' } as const;

/** Text of a control in the system's font and at a fixed size, whatever font and size the reader chose. */
export function PlainText({ children, style, ...props }: TextProps) {
  const rtl = typeof children === 'string' && isRightToLeft(children);
  return (
    <Text
      {...directionProps(rtl)}
      {...(props.role === 'heading' && { 'aria-level': 2 })}
      selectable={false}
      {...props}
      style={rtl ? [alignedRight, style] : style}
    >
      {children}
    </Text>
  );
}
