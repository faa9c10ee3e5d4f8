import { useState } from 'react';
import { Modal, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { ORIGIN, request } from '@/core/api';
import { useSession } from '@/core/session';
import { BirthdayFields } from '@/core/signUp/BirthdayFields';
import { birthDateFrom, NO_BIRTHDAY } from '@/core/signUp/birthday';
import type { Gender } from '@/core/signUp/signUp';
import { Action } from '@/design/controls/Action';
import { alert } from '@/design/controls/alert';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { font } from '@/design/fonts';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { openUrl } from '@/platform/system/openUrl';
import type { DueQuestions } from './bootstrap';

const GENDERS = [
  { value: 'male', names: ['Male', 'ذكر'] },
  { value: 'female', names: ['Female', 'أنثى'] },
] as const;

const post = <T,>(path: string, body: object) => request<T>(path, { method: 'POST', body });

/** Covers the app until the account has answered. The back button does not close it. */
export function Questions({ due, onDone }: { due: DueQuestions; onDone: () => void }) {
  const { signOut } = useSession();
  const { copy, pick } = useCopy();
  const { token } = useZuiTheme();
  const [birthday, setBirthday] = useState(NO_BIRTHDAY);
  const [gender, setGender] = useState<Gender>();
  const [busy, setBusy] = useState(false);
  const [message, setMessage] = useState('');
  const birth = birthDateFrom(birthday);

  const submit = async () => {
    setBusy(true);
    setMessage('');
    try {
      if (due.gender) await post('/api/mobile/signup-profile', { locale: due.locale, gender });
      if (due.birthDate && birth) {
        const { allowed } = await post<{ allowed?: boolean }>('/api/mobile/age', { birthDate: birth.value });
        if (allowed === false) {
          alert(
            copy('Account suspended', 'الحساب موقوف'),
            copy(
              'Zemb is for people aged 21 and over. If your birth date is wrong, appeal on the Zemb website.',
              'زمب للي أعمارهم ٢١ وفوق. إذا تاريخ ميلادك غلط، قدّم اعتراض من موقع زمب.',
            ),
          );
          await signOut();
        }
      }
      onDone();
    } catch {
      setMessage(copy("Couldn't save. Please try again.", 'ما قدرنا نحفظ. حاول مرة ثانية.'));
    } finally {
      setBusy(false);
    }
  };

  const quietLine = [font(14), styles.centered, { color: token('fg2') }];
  return (
    <Modal visible animationType="fade" onRequestClose={() => {}}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        style={{ backgroundColor: token('bg') }}
        contentContainerStyle={styles.content}
      >
        {message !== '' && <Notice message={message} />}
        <Text role="heading" size={20} weight="bold" tone="fg" style={styles.centered}>
          {copy('Before you carry on', 'قبل ما تكمّل')}
        </Text>
        {due.birthDate && (
          <>
            <Text style={quietLine}>
              {copy(
                "Zemb is for people aged 21 and over. When's your birthday?",
                'زمب للي أعمارهم ٢١ وفوق. متى تاريخ ميلادك؟',
              )}
            </Text>
            <BirthdayFields value={birthday} onChange={setBirthday} editable={!busy} />
            <Text style={quietLine}>
              {copy('Check the date before you send it.', 'تأكد من التاريخ قبل ما ترسله.')}
            </Text>
          </>
        )}
        {due.gender && (
          <View role="radiogroup" style={styles.row}>
            {GENDERS.map(({ value, names }) => {
              const chosen = value === gender;
              return (
                <Pressable
                  key={value}
                  role="radio"
                  aria-checked={chosen}
                  disabled={busy}
                  onPress={() => setGender(value)}
                  style={[styles.chip, { backgroundColor: token(chosen ? 'accent' : 'bg2') }]}
                >
                  <Text size={15} weight="semibold" tone={chosen ? 'on-accent' : 'fg'}>
                    {pick(names)}
                  </Text>
                </Pressable>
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
    </Modal>
  );
}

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
