/*
 * Asks who may view a Poof, in two sheets under the same title: one offers the audiences, the
 * other collects the people for the audience that is picked by hand. Neither keeps the answer; the
 * value comes in as a prop and changes go out through callbacks.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { useFeatureFlags } from '@/core/data/features';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useCopy } from '@/design/copy';
import type { Pair } from '@/design/sentence';
import { PeoplePicker } from '@/media/PeoplePicker';
import { BOOF_AUDIENCES, type BoofAudience, MOST_RECIPIENTS } from '../boof';
import { OptionRow } from '../chrome/OptionRow';

/**
 * English first, then Arabic. The record's type demands an entry for every audience, so a new one
 * cannot go without a label.
 */
export const AUDIENCE_LABELS: Record<BoofAudience, Pair> = {
  friends: ['Friends', 'الأصدقاء'],
  inner_circle: ['Inner Circle', 'الدائرة المقربة'],
  lock: ['Pick people', 'تحديد أشخاص'],
  men_only: ['Men only', 'للرجال فقط'],
  girls_only: ['Girls only', 'للبنات فقط'],
};

/**
 * An audience without an entry here is offered to everyone.
 */
const FLAGS: Partial<Record<BoofAudience, string>> = {
  men_only: 'audience_men_only',
  girls_only: 'audience_girls_only',
};

const TITLE = ['Who can view', 'مين يقدر يشوفه'] as const;

interface AudienceSheetProps {
  chosen: BoofAudience;
  onChoose(audience: BoofAudience): void;
  onClose(): void;
}

export function AudienceSheet({ chosen, onChoose, onClose }: AudienceSheetProps) {
  const { pick } = useCopy();
  const flags = useFeatureFlags();
  // Only a flag that is exactly true lets its audience in, so it stays out while the flags are not
  // there yet. The order is that of `BOOF_AUDIENCES`.
  const offered = BOOF_AUDIENCES.filter((audience) => !FLAGS[audience] || flags?.[FLAGS[audience]] === true);
  return (
    <ZuiSheet visible title={pick(TITLE)} onDismiss={onClose}>
      <ScrollView role="radiogroup" style={styles.options}>
        {offered.map((audience) => (
          <OptionRow
            key={audience}
            label={pick(AUDIENCE_LABELS[audience])}
            checked={audience === chosen}
            onPress={() => onChoose(audience)}
          />
        ))}
      </ScrollView>
    </ZuiSheet>
  );
}

interface PeopleSheetProps {
  picked: string[];
  onChange(picked: string[]): void;
  onClose(): void;
}

/**
 * Done and dismissing end in the same call, so closing the sheet does not take back what was
 * picked.
 */
export function PeopleSheet({ picked, onChange, onClose }: PeopleSheetProps) {
  const { pick } = useCopy();
  return (
    <ZuiSheet visible title={pick(TITLE)} onDismiss={onClose}>
      <PeoplePicker selected={picked} onChange={onChange} limit={MOST_RECIPIENTS} onDone={onClose} />
    </ZuiSheet>
  );
}

const styles = StyleSheet.create({
  options: { maxHeight: 280 },
});
