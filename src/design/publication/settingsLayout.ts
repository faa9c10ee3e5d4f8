/*
 * Defines the shape of a published settings home and checks unknown input against it. Validation
 * descends from screens to groups to rows, each level handing down the path that its messages
 * begin with. The first failure ends it and travels back up as text; null means that the layout is
 * accepted.
 */
import { isRecord } from '@/core/isRecord';
import { isOneOf, isText } from './checks';

const SETTINGS_HOME_SECTIONS = ['identity', 'preferences', 'account', 'information'] as const;
const SETTINGS_HOME_ACTIONS = ['clearCache', 'tour', 'report'] as const;

export interface LayoutTitle {
  en: string;
  ar: string;
}

export interface SettingsHomeRow {
  /** A row that clears the cache may come without: the screen labels it itself. */
  title?: LayoutTitle;
  icon?: string;
  go?: string;
  do?: (typeof SETTINGS_HOME_ACTIONS)[number];
}

export interface SettingsHomeGroup {
  section: (typeof SETTINGS_HOME_SECTIONS)[number];
  title: LayoutTitle;
  rows: SettingsHomeRow[];
}

export interface SettingsHomeLayout {
  groups: SettingsHomeGroup[];
}

export interface ScreenLayouts {
  'settings-home'?: SettingsHomeLayout;
}

/**
 * The limit of 80 alone would let an empty text through, hence the second condition. A single
 * space passes.
 */
const isTitle = (value: unknown): value is LayoutTitle =>
  isRecord(value) && [value.en, value.ar].every((text) => isText(text, 80) && text !== '');

const isListOf = (value: unknown, most: number): value is unknown[] =>
  Array.isArray(value) && value.length >= 1 && value.length <= most;

function validateRow(row: unknown, name: string): string | null {
  if (!isRecord(row)) return `${name} is malformed.`;
  // Must precede the title check, because this row needs no title. Its other properties are not
  // examined.
  if (row.do === 'clearCache') return null;
  if (!isTitle(row.title)) return `${name}.title needs English and Arabic text up to 80 characters.`;
  if (row.icon !== undefined && !(isText(row.icon) && /^[a-z0-9.]{1,60}$/.test(row.icon))) {
    return `${name}.icon must be a symbol name.`;
  }
  // The two comparisons agree when both properties are present or both absent, and either case is
  // refused. A null counts as present and then fails its own check below.
  if ((row.go === undefined) === (row.do === undefined)) return `${name} needs exactly one of go or do.`;
  // A slash and up to 198 more characters. Dots are not among them, so `/a.b` is refused.
  if (row.go !== undefined && !(isText(row.go) && /^\/[A-Za-z0-9/_\-?=&]{0,198}$/.test(row.go))) {
    return `${name}.go must be an app path.`;
  }
  if (row.do !== undefined && !isOneOf(SETTINGS_HOME_ACTIONS, row.do)) {
    return `${name}.do is not an action this screen knows.`;
  }
  return null;
}

function validateGroup(group: unknown, name: string): string | null {
  if (!isRecord(group) || !isOneOf(SETTINGS_HOME_SECTIONS, group.section) || !isTitle(group.title)) {
    return `${name} is malformed.`;
  }
  if (!isListOf(group.rows, 40)) return `${name} needs 1 to 40 rows.`;
  for (const [index, row] of group.rows.entries()) {
    const failure = validateRow(row, `${name}.rows[${index}]`);
    if (failure) return failure;
  }
  return null;
}

/** The message of the first failure. It names the surface "ios" whichever surface is validated. */
export function validateScreenLayouts(layouts: unknown): string | null {
  if (!isRecord(layouts)) return 'ios.screenLayouts is malformed.';
  for (const [screen, layout] of Object.entries(layouts)) {
    if (screen !== 'settings-home') return `ios.screenLayouts has an unknown screen: ${screen}.`;
    const name = 'ios.screenLayouts.settings-home';
    if (!isRecord(layout) || !isListOf(layout.groups, 20)) return `${name} needs 1 to 20 groups.`;
    for (const [index, group] of layout.groups.entries()) {
      const failure = validateGroup(group, `${name}.groups[${index}]`);
      if (failure) return failure;
    }
  }
  // Also reached for an empty object: a publication need not lay out any screen.
  return null;
}
