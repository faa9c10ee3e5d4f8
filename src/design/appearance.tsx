/*
 * Joins what the account chose, what the device remembers and what is published into the look,
 * language and text settings that the tree below reads from contexts. One store outside React
 * holds the choices; prepareText fills in the device's part at the start, and the provider opens
 * the account's part once the session is checked. Until both are there and belong to the current
 * owner, the provider draws nothing. A campaign changes only the colours that are drawn, not the
 * choice that useAppearance reports.
 */
import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSession } from '@/core/session';
import { createStore } from '@/core/store';
import { serverNow } from '@/core/time/serverNow';
import { onItemChangedElsewhere } from '@/platform/storage/otherTabs';
import { getItem, setItem } from '@/platform/storage/secureStore';
import { fetchFonts } from '@/platform/text/fontLoading';
import { LabelWords } from '@/platform/text/labelWords';
import { leftToRight } from '@/platform/text/layoutDirection';
import { usePageLanguage } from '@/platform/text/pageLanguage';
import { useFocusRing } from '@/platform/touch/focusRing';
import { useWindowGround } from '@/platform/window/phoneWindow';
import {
  type AppearanceChoice,
  accountKey,
  createAppearanceStore,
  type Locale,
  SIGNED_OUT,
  TEXT_SIZE_DEFAULT,
  TEXT_SIZE_KEY,
  textScaleForPoints,
} from './appearanceStore';
import { hasArabic, loadArabic } from './catalog/arabic';
import { emojiFontReady } from './emojiFont';
import { APP_FONT_DEFAULT, type AppFont, facesOf } from './fonts';
import { drawTextsAnew, publication, useDesignRevision } from './publication/store';
import { effectiveLook, publishedPalette } from './publishedLook';
import { labelFor, reader } from './readersLanguage';
import { isStyleName } from './surfaces';
import { TextSettingsContext } from './textSettings';
import { ZuiProvider, type ZuiStyleName, zuiPalettes } from './theme';

export {
  type AppearanceChoice,
  clampTextSize,
  type Locale,
  TEXT_SIZE_DEFAULT,
  TEXT_SIZE_MAX,
  TEXT_SIZE_MIN,
  textScaleForPoints,
} from './appearanceStore';

export interface Appearance {
  /** The account's own look, else the published default; never a campaign's. */
  look: string;
  style: ZuiStyleName;
  locale: Locale;
  textSize: number;
  textScale: number;
  appFont: AppFont;
  /** What the reader has set by hand. */
  chosen: AppearanceChoice;
  save(look: string, style: ZuiStyleName): Promise<void>;
  choose(change: Pick<AppearanceChoice, 'look' | 'style'>): Promise<void>;
  setLocale(locale: Locale): Promise<void>;
  setTextSize(points: number): Promise<void>;
  setAppFont(id: AppFont): Promise<void>;
  applySynced(choice: AppearanceChoice): Promise<void>;
}

/**
 * The default look is passed as a function, so the store can ask for the one published at that
 * moment instead of keeping the one from start-up.
 */
const store = createAppearanceStore({ getItem, setItem }, () => publication().appearance.defaultLookSlug);
/**
 * Taken off the store once, these functions keep their identity, which is why the memo in the
 * provider need not list them. They are called without the store in front, so they must not rely
 * on `this`.
 */
const { save, choose, setLocale, setTextSize, setAppFont, applySynced } = store;
// Code outside React cannot read the context, so the locale is copied to `reader` at every change
// of the store.
store.state.subscribe(() => {
  reader.locale = store.state.get().account.locale;
});
onItemChangedElsewhere(TEXT_SIZE_KEY, store.openDevice);
export const chosenAppearance = store.chosen;
const nothing = async () => {};
const textReady = createStore(false);

/** For the app's start, once the faces are registered: reads the device's text size and font, and fetches that font. */
export async function prepareText(): Promise<void> {
  // The order matters: the font to fetch is known only after the device's settings are read, and
  // textReady comes last because it lets the provider draw.
  await store.openDevice();
  await fetchFonts(facesOf(store.state.get().appFont));
  textReady.set(true);
}

const AppearanceContext = createContext<Appearance>({
  look: 'original',
  style: 'solid',
  locale: 'en',
  textSize: TEXT_SIZE_DEFAULT,
  textScale: textScaleForPoints(TEXT_SIZE_DEFAULT),
  appFont: APP_FONT_DEFAULT,
  chosen: {},
  save: nothing,
  choose: nothing,
  setLocale: nothing,
  setTextSize: nothing,
  setAppFont: nothing,
  applySynced: nothing,
});

export const useAppearance = (): Appearance => useContext(AppearanceContext);

const CAMPAIGN_TICK_MS = 30_000;

/** The time by which campaigns begin and end; it stands still while none is published. */
function useCampaignClock(running: boolean): number {
  const [now, setNow] = useState(serverNow);
  useEffect(() => {
    // While it runs, a campaign's beginning or end is noticed at the next tick, so up to 30
    // seconds late.
    if (!running) return;
    const timer = setInterval(() => setNow(serverNow()), CAMPAIGN_TICK_MS);
    return () => clearInterval(timer);
  }, [running]);
  return now;
}

const RETRY_AFTER = 3000;

/** Whoever chose Arabic without a connection gets the texts that are missing as soon as they can be fetched. */
function useWholeArabic(locale: Locale): void {
  useEffect(() => {
    if (locale !== 'ar' || hasArabic()) return;
    // The first try comes after three seconds, then one every three seconds until the texts are
    // there. Choosing another language or unmounting ends the tries.
    const timer = setInterval(async () => {
      await loadArabic();
      if (!hasArabic()) return;
      clearInterval(timer);
      // Texts already on the screen were drawn without the Arabic ones and have to be drawn again
      // to show them.
      drawTextsAnew();
    }, RETRY_AFTER);
    return () => clearInterval(timer);
  }, [locale]);
}

/**
 * Gives the app its look, language and text size. Everything below is taken down at a change of account and
 * comes back once the new account's choices are read.
 */
export function AppearanceProvider({ children }: { children: ReactNode }) {
  const { userId, checked } = useSession();
  // Signed-out use has an owner of its own, so its choices are kept apart from those of any
  // account.
  const owner = userId ?? SIGNED_OUT;
  const state = store.state.use();
  const revision = useDesignRevision();
  const emojiFont = emojiFontReady.use();

  const isTextReady = textReady.use();
  useEffect(() => {
    // Before the session is checked a missing userId does not yet mean signed out, and the wrong
    // owner's choices would be opened.
    if (!checked) return;
    store.openAccount(owner);
    // Another tab that changes this owner's entry makes the store read it again. The returned
    // function ends the listening when the owner changes.
    return onItemChangedElsewhere(accountKey(owner), () => store.openAccount(owner));
  }, [checked, owner]);

  const { account, appFont, textSize, textSizeChosen } = state;
  const { locale } = account;
  const textScale = textScaleForPoints(textSize);
  const look = store.lookInForce(account);
  // Memoized because each new object redraws every reader of the context, while this component
  // also renders for campaign ticks and window changes. The text size joins `chosen` only if it
  // was set by hand; otherwise the default would pass for a choice.
  const appearance = useMemo<Appearance>(
    () => ({
      look,
      style: account.style,
      locale,
      textSize,
      textScale,
      appFont,
      chosen: textSizeChosen ? { ...account.choice, textSize } : account.choice,
      save,
      choose,
      setLocale,
      setTextSize,
      setAppFont,
      applySynced,
    }),
    [account, look, locale, textSize, textScale, textSizeChosen, appFont],
  );
  const { fontScale } = useWindowDimensions();
  // `revision` is in here so that a new revision gives a new object, and with it every text that
  // reads these settings draws again.
  const text = useMemo(
    () => ({ locale, textScale, fontScale, appFont, emojiFont, revision }),
    [locale, textScale, fontScale, appFont, emojiFont, revision],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: the texts themselves may have come since
  const inWords = useCallback((label: string) => labelFor(locale, label), [locale, revision]);

  const published = publication();
  const now = useCampaignClock(published.appearance.forcedCampaign !== null);
  // `look` stays the reader's own and goes into the context above; `effective` is what is drawn at
  // this time and goes to the theme alone.
  const effective = effectiveLook(look, published, now);
  // Keyed by the published look itself, so a tick that leads to the same one does not build its
  // palette again.
  const palette = useMemo(
    () => effective.published && publishedPalette(effective.published),
    [effective.published],
  );

  const colors = palette ?? zuiPalettes[effective.palette];
  useFocusRing(colors.accent, colors.bg);
  // When the account changes from one to another, state.owner still names the old one in that very
  // render. The comparison fails at once, so the new account never sees the old one's choices, and
  // the tree returns when the store has the new owner.
  const isRead = checked && isTextReady && state.owner === owner;
  // Until then these are the colours of no one's look, and would flash up at a dark one's start.
  useWindowGround(isRead && colors.bg, colors.fg);
  usePageLanguage(locale);
  useWholeArabic(locale);

  // This has to stay below all the hooks, which must run in the same order in every render, also
  // while nothing is drawn.
  if (!isRead) return null;
  return (
    <AppearanceContext.Provider value={appearance}>
      <TextSettingsContext.Provider value={text}>
        <ZuiProvider
          look={effective.palette}
          style={isStyleName(account.style) ? account.style : 'solid'}
          palette={palette}
        >
          <LabelWords.Provider value={inWords}>
            <View style={styles.root}>{children}</View>
          </LabelWords.Provider>
        </ZuiProvider>
      </TextSettingsContext.Provider>
    </AppearanceContext.Provider>
  );
}

/**
 * The root fixes the layout's direction for everything below; a text that runs from right to left
 * sets that for itself.
 */
const styles = StyleSheet.create({ root: { flex: 1, ...leftToRight } });
