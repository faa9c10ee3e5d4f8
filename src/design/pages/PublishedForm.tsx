/*
 * Renders one form block of a published page and sends what the reader filled in. The answers live
 * as pairs of field key and answer in a draft kept by `useWriting`; each render builds a Map from
 * them, the fields read that Map, and a change writes the whole list of pairs back. Sending turns
 * the Map into an object keyed by field and passes it to the same draft for posting. `useAction`
 * supplies the busy flag that disables the controls and the error that the notice shows.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { createOutgoing } from '@/core/outgoing/outgoing';
import { useWriting, type WritingRules } from '@/core/outgoing/writing';
import { useAppearance } from '../appearance';
import { Action } from '../controls/Action';
import { Field } from '../controls/Field';
import { Notice } from '../controls/Notice';
import { Revealed } from '../controls/Revealed';
import { type FormField, type FormSubmission, type PageForm, twinText } from '../publication/pages';

interface FieldProps {
  field: FormField;
  answer: string | undefined;
  busy: boolean;
  onAnswer(answer: string): void;
}

function PublishedField({ field, answer, busy, onAnswer }: FieldProps) {
  const { locale } = useAppearance();
  // A choice becomes one button per option, and the option's `value` is stored, not its label.
  // With the options "sunday" and "monday" and the answer "monday", only the second is selected;
  // without options nothing is drawn.
  if (field.kind === 'choice') {
    return (field.options ?? []).map((option) => (
      <Action
        key={option.value}
        label={twinText(option, 'label', locale)!}
        quiet={answer !== option.value}
        selected={answer === option.value}
        disabled={busy}
        onPress={() => onAnswer(option.value)}
      />
    ));
  }
  const label = twinText(field, 'label', locale);
  return (
    <Field
      placeholder={label}
      aria-label={label}
      value={answer ?? ''}
      onChangeText={onAnswer}
      editable={!busy}
      multiline={field.kind === 'long'}
      style={field.kind === 'long' && styles.long}
    />
  );
}

export interface PublishedFormProps {
  /** The slug of the page that holds the form. */
  page: string;
  block: PageForm;
}

/** No plain object: a field may be called `constructor`. */
type Answers = [field: string, answer: string][];

/** Forms that the server does not have yet. */
const unsent = createOutgoing<Answers>('forms');
/**
 * Blank answers count as nothing: a list holding only ["name", "  "] is empty, and so is a list
 * without pairs.
 */
const isEmpty = (answers: Answers) => answers.every(([, answer]) => !answer.trim());
const RULES: WritingRules<Answers> = {
  empty: [],
  isEmpty,
  unfinished: (answers) => (isEmpty(answers) ? undefined : { draft: answers }),
  staysOnceSent: true,
};

/** A form of a published page. Its answers stay after sending, so that it can be corrected and sent again. */
export function PublishedForm({ page, block }: PublishedFormProps) {
  const { locale } = useAppearance();
  // The page is part of the key because a form id is unique only within its page: two pages may
  // each hold a form "join".
  const { text: written, write, send: sendWritten } = useWriting(unsent, `${page} ${block.id}`, RULES);
  const answers = new Map(written);
  const { busy, error, run } = useAction();
  const [sent, setSent] = useState(false);
  const message = error ?? (sent && twinText(block, 'doneMessage', locale));
  // A required answer of spaces trims to an empty string and keeps the submit button disabled.
  const complete = block.fields.every(({ key, required }) => !required || answers.get(key)?.trim());

  const send = () =>
    run(async () => {
      // Cleared first, so that the done message of an earlier send does not stand while a
      // corrected form is on its way.
      setSent(false);
      const body: FormSubmission = { pageSlug: page, formId: block.id, answers: Object.fromEntries(answers) };
      await sendWritten({ path: '/api/mobile/page-forms', body: { ...body } });
      setSent(true);
    });

  return (
    <View style={styles.form}>
      {block.fields.map((field) => (
        <PublishedField
          key={field.key}
          field={field}
          answer={answers.get(field.key)}
          busy={busy}
          onAnswer={(answer) => write([...answers.set(field.key, answer)])}
        />
      ))}
      <Action label={twinText(block, 'submitLabel', locale)!} disabled={busy || !complete} onPress={send} />
      {!!message && (
        <Revealed>
          <Notice message={message} />
        </Revealed>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: 12 },
  long: { minHeight: 120, textAlignVertical: 'top' },
});
