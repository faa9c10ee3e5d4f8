// The web library ignores `adjustsFontSizeToFit`, so a line that is too long for its box is shrunk here.
import { useLayoutEffect, useRef } from 'react';
import { Text, type TextProps } from 'react-native';
import { useScreenTitle } from './screenTitle';

/** Of every line that is shown. */
const smallestScale = new Map<HTMLElement, number>();
const due = new Set<HTMLElement>();

/** All lines are measured before any is changed: two layouts, however many there are. */
function fitDue() {
  const lines = [...due];
  due.clear();
  for (const line of lines) line.style.zoom = '';
  const scales = lines.map(({ clientWidth, scrollWidth }) =>
    // Both widths are rounded, and letters do not shrink quite evenly.
    clientWidth > 0 && scrollWidth > clientWidth ? (clientWidth - 2) / scrollWidth : 1,
  );
  lines.forEach((line, place) => {
    if (scales[place] < 1) line.style.zoom = `${Math.max(scales[place], smallestScale.get(line) ?? 0)}`;
  });
}

function fitSoon(line: HTMLElement) {
  if (due.size === 0) requestAnimationFrame(fitDue);
  due.add(line);
}

const boxes = new ResizeObserver((changes) => {
  for (const { target } of changes) fitSoon(target as HTMLElement);
});

document.fonts.addEventListener('loadingdone', () => {
  for (const line of smallestScale.keys()) fitSoon(line);
});

function FittingText({ minimumFontScale = 0.5, ...props }: TextProps) {
  const text = useRef<Text>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other words may need another size in the same box.
  useLayoutEffect(() => {
    const line = text.current as unknown as HTMLElement;
    smallestScale.set(line, minimumFontScale);
    // With all that came along, and before anybody sees it cut.
    due.add(line);
    queueMicrotask(fitDue);
    boxes.observe(line);
    return () => {
      boxes.unobserve(line);
      smallestScale.delete(line);
    };
  }, [minimumFontScale, props.children]);
  return <Text {...props} ref={text} />;
}

function ScreenTitle(props: TextProps) {
  useScreenTitle(props.children);
  return props.adjustsFontSizeToFit ? <FittingText {...props} /> : <Text {...props} />;
}

/** The component for a text with these props. */
export function textFor({ adjustsFontSizeToFit }: TextProps, level?: number) {
  if (level === 1) return ScreenTitle;
  return adjustsFontSizeToFit ? FittingText : Text;
}
