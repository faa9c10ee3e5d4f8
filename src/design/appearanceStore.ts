import { accountCode } from '@/core/account';
import { createStore } from '@/core/store';
import { createQueue } from '@/platform/queue';
import { loadArabic } from './catalog/arabic';
import { type AppFont, parseAppFont } from './fonts';
import { isStyleName, type ZuiStyleName } from './surfaces';

export type Locale = 'en' | 'ar';

/** What the reader has set by hand; fields left to the defaults are absent. */
export interface AppearanceChoice {
  look?: string;
  style?: ZuiStyleName;
  locale?: Locale;
  textSize?: number;
}

export const TEXT_SIZE_MIN = 11;
export const TEXT_SIZE_MAX = 22;
export const TEXT_SIZE_DEFAULT = 15;

export const clampTextSize = (points: number) =>
  Math.min(TEXT_SIZE_MAX, Math.max(TEXT_SIZE_MIN, Math.round(points)));
export const textScaleForPoints = (points: number) => clampTextSize(points) / 16;

export const TEXT_SIZE_KEY = 'zemb.textSize';
const APP_FONT_KEY = 'zemb.appFont';
export const SIGNED_OUT = 'signed-out';

/** The look of one account as this device keeps it. */
export interface AccountAppearance {
  look: string | null;
  style: ZuiStyleName;
  locale: Locale;
  choice: AppearanceChoice;
}

export interface AppearanceState {
  /** Whose record `account` is; null until the first one is read. */
  owner: string | null;
  account: AccountAppearance;
  textSize: number;
  textSizeChosen: boolean;
  appFont: AppFont;
}

export interface AppearanceStorage {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
}

const nothingStored: AccountAppearance = { look: null, style: 'solid', locale: 'en', choice: {} };

export const accountKey = (owner: string) => `zemb.appearance.${accountCode(owner)}`;

export function parseRecord(text: string | null): AccountAppearance {
  let record: Record<string, unknown> | null;
  try {
    record = JSON.parse(text ?? 'null');
  } catch {
    return nothingStored;
  }
  if (typeof record !== 'object' || record === null) return nothingStored;
  const current = record.version === 1;
  const look =
    current && typeof record.look === 'string' && /^[a-z][a-z0-9-]{0,63}$/.test(record.look)
      ? record.look
      : null;
  const style = current && isStyleName(record.style) ? record.style : 'solid';
  const choice: AppearanceChoice = {};
  if (look) choice.look = look;
  if (record.style) choice.style = style;
  if (record.locale === 'en' || record.locale === 'ar') choice.locale = record.locale;
  return { look, style, locale: record.locale === 'ar' ? 'ar' : 'en', choice };
}

// Earlier versions stored a word in place of the points.
const sizeWords = new Map([
  ['small', 14],
  ['standard', 16],
  ['large', 18],
  ['extraLarge', 21],
]);

const finiteSize = (points: number) => (Number.isFinite(points) ? clampTextSize(points) : TEXT_SIZE_DEFAULT);

export const parseTextSize = (text: string) => sizeWords.get(text) ?? finiteSize(Number(text));

/** Look, style and language per account, text size and font per device. */
export function createAppearanceStore(storage: AppearanceStorage, publishedDefault: () => string | null) {
  const state = createStore<AppearanceState>({
    owner: null,
    account: nothingStored,
    textSize: TEXT_SIZE_DEFAULT,
    textSizeChosen: false,
    appFont: parseAppFont(null),
  });
  let current = SIGNED_OUT;

  // Every write holds a whole record. One after another, each built on what is stored when its turn comes, none can
  // put back what the one before it replaced, be it in another tab.
  const inTurn = createQueue();

  const lookInForce = (account: AccountAppearance) => account.look ?? publishedDefault() ?? 'original';

  async function hold(owner: string, account: AccountAppearance) {
    if (account.locale === 'ar') await loadArabic();
    if (owner === current) state.patch({ owner, account });
  }

  const read = (key: string) => storage.getItem(key).catch(() => null);

  function write(change: Omit<AppearanceChoice, 'textSize'>): Promise<void> {
    const owner = current;
    return inTurn(async () => {
      // What cannot be read must not be written over with the defaults.
      const held = parseRecord(await storage.getItem(accountKey(owner)));
      const next = { look: lookInForce(held), style: held.style, locale: held.locale, ...change };
      await storage.setItem(accountKey(owner), JSON.stringify({ version: 1, ...next }));
      await hold(owner, { ...next, choice: next });
    });
  }

  function setTextSize(points: number): Promise<void> {
    const textSize = finiteSize(points);
    state.patch({ textSize, textSizeChosen: true });
    return inTurn(() => storage.setItem(TEXT_SIZE_KEY, `${textSize}`));
  }

  return {
    state,
    lookInForce,

    /** Reads the device's text size and font. */
    openDevice(): Promise<void> {
      return inTurn(async () => {
        const [size, family] = await Promise.all([read(TEXT_SIZE_KEY), read(APP_FONT_KEY)]);
        state.set((held) => ({
          ...held,
          ...(size && { textSize: parseTextSize(size), textSizeChosen: true }),
          ...(family && { appFont: parseAppFont(family) }),
        }));
      });
    },

    /** Makes this account's record the one in force, once it is read. */
    openAccount(owner: string): Promise<void> {
      current = owner;
      return inTurn(async () => {
        if (owner !== current) return;
        await hold(owner, parseRecord(await read(accountKey(owner))));
      });
    },

    /** What the reader has set by hand, as it is stored: another tab may know better than this one. */
    chosen(): Promise<AppearanceChoice> {
      const owner = current;
      return inTurn(async () => {
        const record = parseRecord(await storage.getItem(accountKey(owner)));
        const size = await storage.getItem(TEXT_SIZE_KEY);
        return { ...record.choice, ...(size && { textSize: parseTextSize(size) }) };
      });
    },

    save: (look: string, style: ZuiStyleName) => write({ look, style }),
    /** Changes one of the two. The other may be on its way to the disk, and not shown yet. */
    choose: (change: Pick<AppearanceChoice, 'look' | 'style'>) => write(change),
    setLocale: (locale: Locale) => write({ locale }),
    setTextSize,

    setAppFont(id: AppFont): Promise<void> {
      const appFont = parseAppFont(id);
      state.patch({ appFont });
      return inTurn(() => storage.setItem(APP_FONT_KEY, appFont));
    },

    /** Takes over choices that were made on another device. */
    async applySynced({ textSize, look, style, locale }: AppearanceChoice) {
      if (textSize !== undefined) await setTextSize(textSize);
      if (look === undefined && style === undefined && locale === undefined) return;
      await write({ ...(look && { look }), ...(style && { style }), ...(locale && { locale }) });
    },
  };
}
