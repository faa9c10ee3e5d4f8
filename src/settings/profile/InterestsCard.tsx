/*
 * Lets a person choose consoles and favourite teams, as far as the account and the feature flags
 * allow. Each choice becomes an edit in the shared form, and what is drawn is read back from those
 * edits before the stored settings, so a press shows at once. The teams of one sport are chosen in
 * a sheet, and `open` says which sport's sheet is up. The team limit decides both which list is
 * shown there and in which shape the choice is kept.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useFeatureFlags } from '@/core/data/features';
import { toggled } from '@/core/toggled';
import { Action } from '@/design/controls/Action';
import { Icon } from '@/design/controls/Icon';
import { ZuiSheet } from '@/design/controls/Sheet';
import { well } from '@/design/controls/well';
import { useCopy } from '@/design/copy';
import { ConsoleIcon } from '@/design/icons/ConsoleIcon';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { CONSOLES, type Sport } from '../accountSettings';
import { ChoiceChip, Wrapped } from '../form/Choices';
import { chosenIn, teamsOf } from '../form/edits';
import { Line, Note, SettingsCard } from '../form/rows';
import type { SectionProps } from '../form/useSettingsForm';
import { useMirror } from '../mirror';

/**
 * Each pair is English first, then Arabic, for `pick`. The keys are also the beginnings of the
 * form's names, "soccerTeam" or "nbaTeams", so they cannot be renamed here alone.
 */
const SPORTS = {
  soccer: { glyph: 'football', name: ['Football', 'كرة القدم'], title: ['Football teams', 'فرق كرة القدم'] },
  nba: {
    glyph: 'basketball',
    name: ['Basketball', 'كرة السلة'],
    title: ['Basketball teams', 'فرق كرة السلة'],
  },
} as const;

// Another word than the catalogue has for "None".
const NO_TEAM = ['None', 'بدون'] as const;

/**
 * Both lists take the same props, so the card can swap one for the other. `onChange` gets the
 * whole new choice and not just the team that was pressed.
 */
interface TeamListProps {
  names: string[];
  chosen: string[];
  onChange(teams: string[]): void;
}

/**
 * A press turns a team on or off and leaves the other one as it was.
 */
function TwoTeams({ names, chosen, onChange }: TeamListProps) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const { row } = useMirror();
  return (
    <>
      <Note>{copy('Choose up to two teams', 'اختار فريقين بالكثير')}</Note>
      {names.map((name) => {
        const checked = chosen.includes(name);
        // With two teams chosen, the rest are faded and closed, while the chosen ones stay open to
        // be taken off. With one chosen, every row can be pressed.
        const disabled = !checked && chosen.length >= 2;
        return (
          <Tap
            key={name}
            role="checkbox"
            checked={checked}
            disabled={disabled}
            onPress={() => onChange(toggled(chosen, name))}
            style={[styles.team, row, disabled && styles.faded]}
          >
            <Line style={styles.fill}>{name}</Line>
            <Icon
              name={checked ? 'checkmark-circle' : 'ellipse-outline'}
              size={22}
              color={theme.token(checked ? 'accent-ink' : 'fg3')}
            />
          </Tap>
        );
      })}
    </>
  );
}

/**
 * A press replaces the choice: a team gives a list of one, and "None" an empty list.
 */
function OneTeam({ names, chosen, onChange }: TeamListProps) {
  const { pick } = useCopy();
  return (
    <>
      <Action quiet label={pick(NO_TEAM)} onPress={() => onChange([])} />
      {names.map((name) => (
        <Action
          quiet
          key={name}
          label={name}
          selected={chosen.includes(name)}
          onPress={() => onChange([name])}
        />
      ))}
    </>
  );
}

export function InterestsCard({ form, settings }: SectionProps) {
  const theme = useZuiTheme();
  const { pick } = useCopy();
  const { row } = useMirror();
  // Just an explicit `false` hides the consoles. They are offered while the flags are still
  // unknown and when the flag is missing.
  const offersConsoles = useFeatureFlags()?.profile_consoles !== false;
  const [open, setOpen] = useState<Sport>();
  // A missing limit counts as one team. With 0 the team buttons and the sheet are left out, and
  // the consoles may remain.
  const { interestChoices, teamLimit = 1 } = settings.extras;
  // Stands after the hooks, because React needs them to run in the same order on every render.
  if (!interestChoices) return null;

  // With a limit of two, the edit is a JSON list under the plural name: `soccerTeams` holds
  // '["A","B"]'. Otherwise it is a bare name under the singular one: `soccerTeam` holds "A", or an
  // empty text when no team is chosen.
  const chooseTeams = (sport: Sport, teams: string[]) =>
    teamLimit === 2
      ? form.edit(`${sport}Teams`, JSON.stringify(teams))
      : form.edit(`${sport}Team`, teams[0] ?? '');
  // Edits come before stored values. With `??` an empty list from the edits still counts as a
  // choice, so turning the last console off does not bring the stored ones back.
  const consoles = chosenIn<string>(form.edits, 'consoles') ?? settings.extras.consoles ?? [];
  // Picks between two components that are defined outside, so the type stays the same from one
  // render to the next. One made in here would be mounted anew every time.
  const TeamList = teamLimit === 2 ? TwoTeams : OneTeam;
  return (
    <SettingsCard title="Consoles and teams">
      {offersConsoles && (
        <Wrapped>
          {CONSOLES.map((name) => (
            <ChoiceChip
              key={name}
              label={name}
              icon={(color) => <ConsoleIcon name={name} color={color} />}
              selected={consoles.includes(name)}
              onPress={() => form.edit('consoles', JSON.stringify(toggled(consoles, name)))}
            />
          ))}
        </Wrapped>
      )}
      {teamLimit > 0 && (
        <View style={[styles.sports, row]}>
          {(['soccer', 'nba'] as const).map((sport) => (
            <Tap
              key={sport}
              role="button"
              label={pick(SPORTS[sport].name)}
              onPress={() => setOpen(sport)}
              style={[styles.sport, row, well(theme)]}
            >
              <Icon name={SPORTS[sport].glyph} size={18} color={theme.token('accent-ink')} />
              <Line size={14} numberOfLines={1} style={styles.fill}>
                {teamsOf(settings, form.edits, sport).join(' · ') || pick(NO_TEAM)}
              </Line>
            </Tap>
          ))}
        </View>
      )}
      {open && teamLimit > 0 && (
        <ZuiSheet visible title={pick(SPORTS[open].title)} onDismiss={() => setOpen(undefined)}>
          <ScrollView style={styles.sheet} contentContainerStyle={styles.teams}>
            <TeamList
              names={interestChoices[open]}
              chosen={teamsOf(settings, form.edits, open)}
              onChange={(teams) => {
                chooseTeams(open, teams);
                // With one team the choice is finished, so the sheet closes. With two it stays up
                // for the second, and the person closes it.
                if (teamLimit === 1) setOpen(undefined);
              }}
            />
          </ScrollView>
        </ZuiSheet>
      )}
    </SettingsCard>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  sports: { gap: 8 },
  sport: { flex: 1, minHeight: 44, paddingHorizontal: 12, borderRadius: 12, alignItems: 'center', gap: 8 },
  sheet: { maxHeight: 360 },
  teams: { gap: 8 },
  team: { minHeight: 44, alignItems: 'center', gap: 12 },
  faded: { opacity: 0.45 },
});
