/** The measures, motions and colours that are the same in every look and style. */

export const zuiSpace = { xxs: 4, xs: 8, sm: 12, md: 16, lg: 24, xl: 32 } as const;

/**
 * lineHeight is a measure like size, not a factor of it: body sets letters of 15 in lines of 20.
 */
export const zuiType = {
  masthead: { size: 25, weight: 800, lineHeight: 30 },
  title: { size: 20, weight: 700, lineHeight: 24 },
  body: { size: 15, weight: 400, lineHeight: 20 },
  metadata: { size: 12, weight: 400, lineHeight: 16 },
  action: { size: 17, weight: 700, lineHeight: 22 },
} as const;

export type ZuiTypeStep = keyof typeof zuiType;

export function zuiText(kind: ZuiTypeStep) {
  const { size, weight, lineHeight } = zuiType[kind];
  // The weight becomes text, 800 to '800', and the const assertion keeps it one of the literal
  // weights; a plain string type would not fit a text style.
  return { fontSize: size, fontWeight: `${weight}` as const, lineHeight };
}

/**
 * The curves are names, not functions: whoever animates has to map them to an easing.
 */
export const zuiMotion = {
  press: { durationMs: 160, delayMs: 0, curve: 'ease-out' },
  overlay: { durationMs: 220, delayMs: 0, curve: 'standard' },
  radialOpen: { durationMs: 460, delayMs: 25, curve: 'overshoot' },
  radialClose: { durationMs: 300, delayMs: 20, curve: 'ease-in-out' },
  clockIdle: { durationMs: 320, delayMs: 0, curve: 'linear' },
} as const;

export const zuiKinds = {
  reaction: '#E62F17',
  watching: '#3B82F6',
  listening: '#EC4899',
  photo: '#F97316',
  quote: '#14B8A6',
  announcement: '#6366F1',
  text: '#64748B',
  sticker: '#8B5CF6',
  checkin: '#10B981',
  voice: '#EF4444',
} as const;

export type PostKindColor = keyof typeof zuiKinds;

/** Avatar gradients, top to bottom. */
export const zuiTones = {
  moss: ['#4B6B60', '#1D3A32'],
  red: ['#F0503A', '#C92512'],
  teal: ['#2DD4BF', '#0F766E'],
  blue: ['#60A5FA', '#1D4ED8'],
  amber: ['#E9B35F', '#B7791F'],
  plum: ['#A78BFA', '#6D28D9'],
} as const;

/**
 * The danger fill is also what buildTheme derives "danger-ink" from, so another red here changes
 * the words of errors too.
 */
export const zuiStatus = {
  success: { fill: '#1F9D63', ink: '#FFFFFF' },
  warning: { fill: '#F5B73D', ink: '#1A1A1A' },
  danger: { fill: '#D92D20', ink: '#FFFFFF' },
  info: { fill: '#3B82F6', ink: '#FFFFFF' },
} as const;

/**
 * One object for all touchables at rest, so it must not be changed in place. It spells out opacity
 * 1 and scale 1, so that both states set the same properties.
 */
const still = { opacity: 1, transform: [{ scale: 1 }] };

/** The pressed look of a touchable. */
export const zuiPress = (pressed: boolean, scale = 0.98, opacity = 0.76) =>
  pressed ? { opacity, transform: [{ scale }] } : still;
