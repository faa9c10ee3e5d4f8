/*
 * Asks for the reason of a report and, for a single person, what should follow it, then submits
 * both as one ThreadAction. The two choices live here and start anew with each mount. `useAction`
 * runs the submission and supplies `busy` and `error`; closing the sheet after a success is left
 * to the host.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import type { FollowUp, ReportReason, ThreadAction, ThreadSummary } from '../state/records';
import { CheckMark } from './CheckMark';

export interface ReportSheetProps {
  thread: ThreadSummary;
  /**
   * Has to reject when the report fails: the rejection is what `run` can turn into an error, and
   * what keeps the host from closing the sheet.
   */
  onSubmit(report: ThreadAction): Promise<void>;
  onDismiss(): void;
}

export function ReportSheet({ thread: { isGroup, otherName }, onSubmit, onDismiss }: ReportSheetProps) {
  const { copy } = useCopy();
  const { busy, error, run } = useAction();
  // Both choices start with a value, so the report is complete from the outset and the button
  // needs no check for a missing one.
  const [reason, setReason] = useState<ReportReason>('spam');
  const [followUp, setFollowUp] = useState<FollowUp>('none');
  // A group report has no `followUp`, since blocking and unfriending concern one person. The
  // second list of choices is hidden for groups by the same flag, so nothing chosen there is lost
  // unseen.
  const report: ThreadAction = isGroup
    ? { action: 'report_group', reason }
    : { action: 'report', reason, followUp };
  const title = isGroup
    ? copy('Report group', 'الإبلاغ عن المجموعة')
    : copy('Report {name}', 'الإبلاغ عن {name}', { name: otherName });
  // While `busy` is true a dismissal is swallowed, so the sheet stays to tell how the submission
  // ended.
  return (
    <ZuiSheet visible title={title} onDismiss={() => busy || onDismiss()}>
      <ScrollView style={styles.choices}>
        <Choices<ReportReason>
          title={copy('Reason', 'السبب')}
          chosen={reason}
          onChoose={setReason}
          labels={{
            spam: copy('Spam', 'رسائل مزعجة'),
            harassment: copy('Harassment', 'مضايقة'),
            inappropriate: copy('Inappropriate content', 'محتوى غير لائق'),
            impersonation: copy('Impersonation', 'انتحال شخصية'),
            other: copy('Other', 'أخرى'),
          }}
        />
        {!isGroup && (
          <Choices<FollowUp>
            title={copy('After reporting', 'بعد الإبلاغ')}
            chosen={followUp}
            onChoose={setFollowUp}
            labels={{
              none: copy('Report only', 'إبلاغ فقط'),
              block: copy('Report & block', 'إبلاغ وحظر'),
              unfriend: copy('Report & unfriend', 'إبلاغ وإلغاء الصداقة'),
            }}
          />
        )}
      </ScrollView>
      {error && <Notice message={error} />}
      <Action
        label={busy ? copy('Sending…', 'جاري الإرسال…') : copy('Submit report', 'إرسال البلاغ')}
        disabled={busy}
        onPress={() => run(() => onSubmit(report), { fallback: 'Could not submit report.' })}
      />
    </ZuiSheet>
  );
}

/**
 * `labels` must name each member of `Value`, so a reason or follow-up added to the type fails to
 * compile until it has a label here.
 */
interface ChoicesProps<Value extends string> {
  title: string;
  labels: Record<Value, string>;
  chosen: Value;
  onChoose(value: Value): void;
}

/**
 * The options appear in the order in which `labels` is written, as string keys like these keep
 * their insertion order. `Object.keys` is typed as plain strings, hence the cast. The parent holds
 * the chosen value, so exactly the option equal to it is checked.
 */
function Choices<Value extends string>({ title, labels, chosen, onChoose }: ChoicesProps<Value>) {
  return (
    <View role="radiogroup" aria-label={title} style={styles.group}>
      <Text size={13} weight="semibold" tone="quiet">
        {title}
      </Text>
      {(Object.keys(labels) as Value[]).map((value) => (
        <Tap
          key={value}
          role="radio"
          checked={value === chosen}
          onPress={() => onChoose(value)}
          style={styles.choice}
        >
          <CheckMark checked={value === chosen} />
          <Text size={15} tone="fg" style={styles.label}>
            {labels[value]}
          </Text>
        </Tap>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  choices: { flexGrow: 0 },
  group: { marginBottom: 12 },
  choice: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { flex: 1 },
});
