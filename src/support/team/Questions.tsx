/*
 * Draws the questions of a team application as cards, and keeps none of the answers itself. The
 * form comes in whole, and each press or keystroke goes out through change with the one field it
 * touches. Choices are read from tables whose keys are the ids put into the form and whose pairs
 * are the words shown.
 */
import { toggled } from '@/core/toggled';
import { Field } from '@/design/controls/Field';
import { Icon } from '@/design/controls/Icon';
import { ZuiListRow } from '@/design/controls/Row';
import { useCopy } from '@/design/copy';
import type { Pair } from '@/design/sentence';
import { ChoiceChip, Wrapped } from '@/settings/form/Choices';
import { SettingsCard, useFace } from '@/settings/form/rows';
import { useMirror } from '@/settings/mirror';
import {
  idsOf,
  LONGEST_LINK,
  LONGEST_REASON,
  TEAM_HOURS,
  TEAM_LANGUAGES,
  TEAM_ROLES,
  TEAM_SKILLS,
  TEAM_TRACKS,
  TEAM_YEARS,
  type TeamApplicationForm,
} from './application';

/** For rows in a card whose heading is to look like those beside it. */
const EDGE_TO_EDGE = { padding: 0, spacing: 0 };

interface QuestionsProps {
  form: TeamApplicationForm;
  /**
   * Gets only what differs, such as { role: 'staff' }. Whoever passes it must lay that over the
   * held form; putting it in the form's place would lose the other answers.
   */
  change(answers: Partial<TeamApplicationForm>): void;
}

/** The seven questions of an application. */
export function Questions({ form, change }: QuestionsProps) {
  const { copy, pick } = useCopy();
  const { mirrored } = useMirror();
  const face = useFace('SourceSansSemibold');
  // This title and the next are each used twice, on the card and as the field's label, because a
  // screen reader doesn't tie the card's heading to the field inside.
  const why = copy('6. Why Zemb? (one line)', '٦. ليش زمب؟ (سطر واحد)');
  const link = copy('7. CV or LinkedIn (optional)', '٧. السيرة أو لينكدإن (اختياري)');
  // Track is asked for the role "staff" alone and carries no number, so the count stays at seven.
  // Picking another role sends just the role, so a track chosen earlier stays in the form while
  // its card is hidden. In the list of roles each row but the last has a line below: with three
  // roles, rows 0 and 1 get a width of 1 and row 2 gets 0.
  return (
    <>
      <SettingsCard title={copy('1. Which team?', '١. أي فريق؟')} metrics={EDGE_TO_EDGE}>
        {idsOf(TEAM_ROLES).map((role, index, roles) => (
          <ZuiListRow
            key={role}
            label={pick(TEAM_ROLES[role].title)}
            detail={pick(TEAM_ROLES[role].detail)}
            icon={(color, size) => (
              <Icon
                name={role === form.role ? 'checkmark-circle' : 'ellipse-outline'}
                size={size}
                color={color}
              />
            )}
            selected={role === form.role}
            showsChevron={false}
            mirrored={mirrored}
            titleStyle={face}
            metrics={{ lineWidth: index < roles.length - 1 ? 1 : 0 }}
            onPress={() => change({ role })}
          />
        ))}
      </SettingsCard>
      {form.role === 'staff' && (
        <Chips
          title={copy('Track', 'المسار')}
          choices={TEAM_TRACKS}
          chosen={[form.track]}
          onPress={(track) => change({ track })}
        />
      )}
      <Chips
        title={copy('2. What do you know? (pick any)', '٢. وش خبرتك؟ (اختر أي شي)')}
        choices={TEAM_SKILLS}
        chosen={form.experience}
        onPress={(skill) => change({ experience: toggled(form.experience, skill) })}
      />
      <Chips
        title={copy('3. Years of experience', '٣. سنوات الخبرة')}
        choices={TEAM_YEARS}
        chosen={[form.experienceYears]}
        onPress={(experienceYears) => change({ experienceYears })}
      />
      <Chips
        title={copy('4. Hours you can give a week', '٤. كم ساعة تقدر تعطينا بالأسبوع')}
        choices={TEAM_HOURS}
        chosen={[form.hours]}
        onPress={(hours) => change({ hours })}
      />
      <Chips
        title={copy('5. Languages', '٥. اللغات')}
        choices={TEAM_LANGUAGES}
        chosen={form.languages}
        onPress={(language) => change({ languages: toggled(form.languages, language) })}
      />
      <SettingsCard title={why}>
        <Field
          aria-label={why}
          value={form.reason}
          onChangeText={(reason) => change({ reason })}
          maxLength={LONGEST_REASON}
        />
      </SettingsCard>
      <SettingsCard title={link}>
        <Field
          aria-label={link}
          value={form.link}
          onChangeText={(typed) => change({ link: typed })}
          maxLength={LONGEST_LINK}
          placeholder="https://"
          autoCapitalize="none"
          keyboardType="url"
        />
      </SettingsCard>
    </>
  );
}

interface ChipsProps<Id extends string> {
  title: string;
  choices: Record<Id, Pair>;
  /**
   * An array even for questions with one answer, so that both kinds share this component. A single
   * answer comes as [form.hours]; when that is null, it matches no id and no chip is selected.
   */
  chosen: (Id | null)[];
  /**
   * Says which chip was pressed, not whether it is now on. The caller decides: years and hours
   * replace the old answer, while experience and languages toggle the id in their list.
   */
  onPress(id: Id): void;
}

/**
 * The type of the ids follows from the keys of choices, so onPress hands back an id of that same
 * question and needs no cast.
 */
function Chips<Id extends string>({ title, choices, chosen, onPress }: ChipsProps<Id>) {
  const { pick } = useCopy();
  return (
    <SettingsCard title={title}>
      <Wrapped>
        {idsOf(choices).map((id) => (
          <ChoiceChip
            key={id}
            label={pick(choices[id])}
            selected={chosen.includes(id)}
            onPress={() => onPress(id)}
          />
        ))}
      </Wrapped>
    </SettingsCard>
  );
}
