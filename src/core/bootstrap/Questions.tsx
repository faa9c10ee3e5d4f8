/*
 * Shows a full cover with the questions an account still owes, birthday and gender, and sends the
 * answers. `due` decides both which fields appear and which requests go out. Continue stays
 * disabled until each question due has an answer, and `run` supplies the busy state and the error
 * around sending. When the requests have gone through, `onDone` lets the owner take the cover
 * away. The other way out is to sign out.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { ORIGIN } from '@/core/mediaUrls';
import { useSession } from '@/core/session';
import { BirthdayFields } from '@/core/signUp/BirthdayFields';
import { birthDateFrom, NO_BIRTHDAY } from '@/core/signUp/birthday';
import type { Gender, SentAge, SentProfile } from '@/core/signUp/signUp';
import { Action } from '@/design/controls/Action';
import { alert } from '@/design/controls/alert';
import { Cover } from '@/design/controls/Cover';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { useMessageInSight } from '@/design/forms/useMessageInSight';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { openUrl } from '@/platform/system/openUrl';
import { Tap } from '@/platform/touch/tap';
import type { DueQuestions } from './bootstrap';

/**
 * `as const` keeps the values as literals, so `setGender` accepts them, and each `names` as a
 * fixed pair, English before Arabic as in `copy`.
 */
const GENDERS = [
  { value: 'male', names: ['Male', 'ذكر'] },
  { value: 'female', names: ['Female', 'أنثى'] },
] as const;

/**
 * The comma in `<T,>` is needed in a .tsx file, where a bare `<T>` would be read as a tag.
 */
const post = <T,>(path: string, body: object) => request<T>(path, { method: 'POST', body });

/** Covers the app until the account has answered. The back button does not close it. */
export function Questions({ due, onDone }: { due: DueQuestions; onDone: () => void }) {
  const { signOut } = useSession();
  const { copy, pick } = useCopy();
  const { token } = useZuiTheme();
  const [birthday, setBirthday] = useState(NO_BIRTHDAY);
  // Undefined until a chip is tapped, so neither is chosen beforehand.
  const [gender, setGender] = useState<Gender>();
  const { busy, error, run } = useAction();
  // Becomes the ref of the ScrollView, whose first child is the notice for this same error.
  const form = useMessageInSight(error, 'start');
  // Worked out anew at each render from the fields; while it is falsy and a birth date is due,
  // Continue stays disabled.
  const birth = birthDateFrom(birthday);

  // Sends one request after the other. If the second fails, the questions stay and another try
  // sends the gender again, so the server may receive the same one twice.
  const submit = () =>
    run(async () => {
      // Gender goes first because a refused age ends the session below. With only the birth date
      // due, this step is skipped and `/api/mobile/age` is the only call.
      if (due.gender && gender) {
        await post('/api/mobile/signup-profile', { locale: due.locale, gender } satisfies SentProfile);
      }
      if (due.birthDate && birth) {
        const { allowed } = await post<{ allowed?: boolean }>('/api/mobile/age', {
          birthDate: birth.value,
        } satisfies SentAge);
        // Only an explicit `false` counts as refusal; an answer without `allowed` lets the account
        // carry on.
        if (allowed === false) {
          alert(
            copy('Account suspended', 'الحساب موقوف'),
            copy(
              'Zemb is for people aged 21 and over. If your birth date is wrong, appeal on the Zemb website.',
              'زمب للي أعمارهم ٢١ وفوق. إذا تاريخ ميلادك غلط، قدّم اعتراض من موقع زمب.',
            ),
            undefined,
            true,
          );
          // The alert is not awaited, so signing out does not depend on somebody closing it.
          await signOut();
        }
      }
      // Reached after a refusal too, once signing out has ended, so the cover goes in both cases.
      // A request that throws skips it, and what was filled in remains for the next try.
      onDone();
    });

  return (
    <Cover
      form="full"
      label={copy('Before you carry on', 'قبل ما تكمّل')}
      onClose={() => {}}
      style={{ backgroundColor: token('bg') }}
    >
      <ScrollView ref={form} keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
        {error !== null && (
          <Notice message={copy("Couldn't save. Please try again.", 'ما قدرنا نحفظ. حاول مرة ثانية.')} />
        )}
        <Text role="heading" size={20} weight="bold" tone="fg" style={styles.centered}>
          {copy('Before you carry on', 'قبل ما تكمّل')}
        </Text>
        {due.birthDate && (
          <>
            <Text size={14} tone="quiet" style={styles.centered}>
              {copy(
                "Zemb is for people aged 21 and over. When's your birthday?",
                'زمب للي أعمارهم ٢١ وفوق. متى تاريخ ميلادك؟',
              )}
            </Text>
            <BirthdayFields value={birthday} onChange={setBirthday} editable={!busy} />
            <Text size={14} tone="quiet" style={styles.centered}>
              {copy('Check the date before you send it.', 'تأكد من التاريخ قبل ما ترسله.')}
            </Text>
          </>
        )}
        {due.gender && (
          <View role="radiogroup" style={styles.row}>
            {GENDERS.map(({ value, names }) => {
              const chosen = value === gender;
              // Locked while sending, like the birthday fields, so the screen keeps showing the
              // answers that were sent.
              return (
                <Tap
                  key={value}
                  role="radio"
                  checked={chosen}
                  disabled={busy}
                  onPress={() => setGender(value)}
                  style={[styles.chip, { backgroundColor: token(chosen ? 'accent' : 'bg2') }]}
                >
                  <Text size={15} weight="semibold" tone={chosen ? 'on-accent' : 'fg'}>
                    {pick(names)}
                  </Text>
                </Tap>
              );
            })}
          </View>
        )}
        <Action
          label={copy('Continue', 'متابعة')}
          disabled={busy || (due.birthDate && !birth) || (due.gender && !gender)}
          onPress={submit}
        />
        <View style={styles.links}>
          <Action quiet label={copy('Privacy', 'الخصوصية')} onPress={() => openUrl(`${ORIGIN}/privacy`)} />
          <Action quiet label={copy('Terms', 'الشروط')} onPress={() => openUrl(`${ORIGIN}/terms`)} />
          <Action quiet label={copy('Sign out', 'تسجيل الخروج')} onPress={signOut} />
        </View>
      </ScrollView>
    </Cover>
  );
}

/**
 * `flexGrow` with centring puts a short form in the middle of the screen and still lets a long one
 * scroll. `maxWidth` keeps the column narrow on wide screens. The chips share the row equally, and
 * their radius of 24, half the minimum height of 48, rounds the ends fully.
 */
const styles = StyleSheet.create({
  content: {
    flexGrow: 1,
    justifyContent: 'center',
    gap: 18,
    padding: 24,
    width: '100%',
    maxWidth: 480,
    alignSelf: 'center',
  },
  centered: { textAlign: 'center' },
  row: { flexDirection: 'row', gap: 10 },
  chip: { flex: 1, minHeight: 48, borderRadius: 24, alignItems: 'center', justifyContent: 'center' },
  links: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 10 },
});
