/*
 * Draws the cards for language, cover decoration, theme, style and text, and applies a choice as
 * soon as it is tapped. The current values come from useAppearance, and its changes go through
 * `attempt`, which turns a rejection into a message for `onError`. Cover decoration stands apart,
 * with its own hooks and setters. The helpers in looks decide which tiles appear and which one is
 * marked.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { useFeatureFlags } from '@/core/data/features';
import { failureMessage } from '@/core/failure';
import {
  HERO_MARKS,
  setHeroMark,
  setHeroWords,
  useHeroMark,
  useHeroWords,
} from '@/core/preferences/heroMarks';
import { type Locale, useAppearance } from '@/design/appearance';
import { well } from '@/design/controls/well';
import { publication, useDesignRevision } from '@/design/publication/store';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { AccountSettings } from '../accountSettings';
import { SettingsCard, ToggleRow } from '../form/rows';
import { lookTiles, pairOf, tileOf } from './looks';
import { Segments } from './Segments';
import { TextCard } from './TextCard';
import { ThemeTiles } from './ThemeTiles';

/**
 * Each language is named in itself, so the control that shows these is told to leave them
 * untranslated.
 */
const LANGUAGES = [
  ['en', 'English'],
  ['ar', 'العربية'],
] as const;

/**
 * 'clean' is offered only while it is the current style. Once another is chosen it leaves the row.
 */
const STYLES = [
  ['glass', 'Glass'],
  ['solid', 'Solid'],
  ['clean', 'Clean'],
] as const;

function CoverDecoration() {
  const mark = useHeroMark();
  const words = useHeroWords();
  // Compared with false on purpose: satin stays on offer while the flags are absent or do not
  // mention it.
  const offersSatin = useFeatureFlags()?.satin_map_cover !== false;
  return (
    <SettingsCard title="Cover decoration">
      <Segments
        options={HERO_MARKS.filter(([id]) => offersSatin || id !== 'satin')}
        selected={mark}
        onChange={setHeroMark}
      />
      {mark !== 'off' && mark !== 'number' && (
        <ToggleRow label="Show the text" value={words} onChange={setHeroWords} />
      )}
    </SettingsCard>
  );
}

interface AppearanceSettingsProps {
  looks?: AccountSettings['looks'];
  bubbleSettings?: ReactNode;
  /** Is told the language once this device has taken it. */
  onLocale(locale: 'en' | 'ar-SA'): void;
  onError(message: string): void;
}

/** Language, look and text: each choice shows at once. */
export function AppearanceSettings({ looks, bubbleSettings, onLocale, onError }: AppearanceSettingsProps) {
  // Called for its effect alone. `publication()` below is a plain read, so this hook is what draws
  // the screen again when the design is revised.
  useDesignRevision();
  const theme = useZuiTheme();
  const { locale, look, style, save, choose, setLocale } = useAppearance();
  // Undefined for a look without a partner, and then the card for light or dark is left out. For
  // 'twilight' the light one is 'twilight-light' and the dark one 'twilight' itself.
  const pair = pairOf(look);
  // The same two values that the reset saves. With 'original-dark' and 'glass' the reset can still
  // be pressed.
  const isDefault = look === 'original' && style === 'glass';

  // The rejection ends here, so callers can hand over a promise without awaiting or catching it.
  const attempt = (change: Promise<void>) =>
    change.catch((failure) => onError(failureMessage(failure, 'Could not save appearance.')));
  const chooseLook = (slug: string) => attempt(choose({ look: slug }));
  // `onLocale` waits for `setLocale` to succeed. If that fails, the account is not told of a
  // language that this device did not take.
  const chooseLanguage = (language: Locale) =>
    attempt(setLocale(language).then(() => onLocale(language === 'ar' ? 'ar-SA' : 'en')));

  return (
    <>
      <SettingsCard title="App language">
        <Segments asWritten options={LANGUAGES} selected={locale} onChange={chooseLanguage} />
      </SettingsCard>
      <CoverDecoration />
      <SettingsCard title="Choose a theme">
        <ThemeTiles
          tiles={lookTiles(publication().appearance.looks, looks)}
          selected={tileOf(look)}
          onChoose={chooseLook}
        />
      </SettingsCard>
      {pair && (
        <SettingsCard title="Light or dark">
          <Segments
            options={[
              [pair.light, 'Light'],
              [pair.dark, 'Dark'],
            ]}
            selected={look}
            onChange={chooseLook}
          />
        </SettingsCard>
      )}
      {bubbleSettings}
      <SettingsCard title="Style">
        <Segments
          options={STYLES.filter(([name]) => name !== 'clean' || style === 'clean')}
          selected={style}
          onChange={(name) => attempt(choose({ style: name }))}
        />
      </SettingsCard>
      <TextCard attempt={attempt} />
      <SettingsCard title="Reset">
        <Tap
          role="button"
          disabled={isDefault}
          onPress={() => attempt(save('original', 'glass'))}
          style={[styles.reset, well(theme)]}
        >
          <Text translate size={14} weight="semibold" tone={isDefault ? 'fg3' : 'fg'}>
            Back to default look
          </Text>
        </Tap>
      </SettingsCard>
    </>
  );
}

const styles = StyleSheet.create({
  reset: { minHeight: 42, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
});
