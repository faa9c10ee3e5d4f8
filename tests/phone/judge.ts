// The test renderer objects to nothing. This walks what was drawn, and notes what Android would refuse.
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { device } from './device/device';

interface Drawn {
  type: string;
  props: {
    style?: StyleProp<ViewStyle>;
    onLayout?(event: object): void;
    onLoad?(event: object): void;
    source?: unknown;
  };
  children: (Drawn | string)[] | null;
}

type Rule = true | { process?(value: unknown): unknown };

const KNOWN: Record<string, Rule | undefined> = {
  // biome-ignore lint/suspicious/noReactNativeDeepImports: the list by which styles reach the native side.
  ...require('react-native/Libraries/Components/View/ReactNativeStyleAttributes').default,
  // Only the browser reads these, and the phone passes over them.
  touchAction: true,
  willChange: true,
};
const LENGTH =
  /^(width|height|(min|max)(Width|Height)|top|left|right|bottom|(margin|padding).*|.*[gG]ap|fontSize|lineHeight|border.*(Width|Radius))$/;
const WORDS: Record<string, unknown[] | undefined> = {
  position: ['absolute', 'relative', 'static'],
  display: ['none', 'flex', 'contents'],
  overflow: ['visible', 'hidden', 'scroll'],
};

export const faults = new Set<string>();

function isSound(name: string, value: unknown): boolean {
  const rule = KNOWN[name];
  if (!rule || Number.isNaN(value) || WORDS[name]?.includes(value) === false) return false;
  if (LENGTH.test(name) && typeof value === 'string') return /^(-?[\d.]+%|auto)$/.test(value);
  try {
    return rule === true || !rule.process || rule.process(value) != null;
  } catch {
    return false;
  }
}

const judged = new WeakSet<object>();

export function judgeStyle(style: StyleProp<ViewStyle>, where: string) {
  // Whatever is not drawn anew is met again at every look.
  if (!style || typeof style !== 'object' || judged.has(style)) return;
  judged.add(style);
  for (const [name, value] of Object.entries(StyleSheet.flatten(style) ?? {})) {
    if (value != null && !isSound(name, value))
      faults.add(`Style ${name}: ${JSON.stringify(value)} on ${where}`);
  }
}

const laidOut = new WeakSet<object>();

/** Nothing is measured here, but lists draw no rows before they hear a size: each view is told a likely one. */
function layOut({ type, props }: Drawn) {
  if (!props.onLayout || laidOut.has(props.onLayout)) return;
  laidOut.add(props.onLayout);
  const { width, height, flex }: ViewStyle = StyleSheet.flatten(props.style) ?? {};
  const usualHeight = /Scroll/.test(type) ? device.height : flex ? 844 : 120;
  const size = (value: unknown, usual: number) => (typeof value === 'number' ? value : usual);
  const layout = { x: 0, y: 0, width: size(width, 390), height: size(height, usualHeight) };
  props.onLayout({ persist() {}, nativeEvent: { layout } });
}

const loaded = new WeakSet<object>();

/** Every picture arrives that the line lets through. Android decodes it no larger than it is drawn, and measures that. */
function load({ type, props }: Drawn) {
  if (!props.onLoad || !/Image$/.test(type) || loaded.has(props.onLoad)) return;
  const url = JSON.stringify(props.source);
  if (device.stalls?.test(url)) return;
  loaded.add(props.onLoad);
  const { width }: ViewStyle = StyleSheet.flatten(props.style) ?? {};
  const drawn = typeof width === 'number' ? Math.min(800, width) : 800;
  props.onLoad({ nativeEvent: { source: { url, width: drawn, height: Math.round(0.75 * drawn) } } });
}

export function judge(view: Drawn | string, inText = false) {
  if (typeof view === 'string') {
    if (!inText) faults.add(`Text outside <Text>: "${view}"`);
    return;
  }
  const { type, props, children } = view;
  if (/^[a-z]/.test(type)) faults.add(`<${type}> is no view of the phone`);
  if (!type.startsWith('RNSVG')) judgeStyle(props.style, type);
  layOut(view);
  load(view);
  for (const child of children ?? []) judge(child, /^Text/.test(type));
}
