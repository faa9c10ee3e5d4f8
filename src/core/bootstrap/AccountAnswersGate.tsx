/*
 * Fetches what the server still wants to know from the signed-in account and shows the questions
 * over the app, or else asks whether the city is right. A check runs on mount, when the account
 * changes and at each return to the front. As checks can overlap, each holds a token from `calls`,
 * and only the newest may set state. Answering drops the check under way, clears the questions and
 * announces a post.
 */
import { useRouter } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { request } from '@/core/api';
import { announcePosted } from '@/core/posting/postEvents';
import { setMemorialAvatars, setSealEngraving } from '@/core/seals';
import { useSession } from '@/core/session';
import { useCalls } from '@/core/wanted';
import { alert, untilAnswered } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import { locationAllowed } from '@/platform/sensors/location';
import { onActiveChange } from '@/platform/system/appState';
import { type BootstrapAnswers, type DueQuestions, dueQuestions } from './bootstrap';
import { Questions } from './Questions';
import { confirmSessionCity, reportSessionCity } from './sessionCity';

/** Asks a signed-in account for what it has not told yet, on opening and whenever the app comes to the front. */
export function AccountAnswersGate() {
  const { userId, sessionGeneration } = useSession();
  const { copy } = useCopy();
  const router = useRouter();
  const [due, setDue] = useState<DueQuestions>();
  // The session generation last asked about its city. A ref, as changing it needs no new render.
  const cityAsked = useRef(-1);
  const calls = useCalls();

  const askForCity = useCallback(
    async (city: string) => {
      // With location allowed, `reportSessionCity` sends the position itself, so nobody need be
      // asked.
      if ((await locationAllowed()) || cityAsked.current === sessionGeneration) return;
      // Set before the alert opens, so the next activation does not ask again even if this one
      // goes unanswered.
      cityAsked.current = sessionGeneration;
      const toPrivacy = () =>
        router.push({ pathname: '/settings/[section]', params: { section: 'privacy' } });
      alert(copy('Is {city} your city?', '{city} مدينتك؟', { city }), undefined, [
        { text: copy('Update my city', 'حدّث مدينتي'), onPress: toPrivacy },
        { text: copy('Yes', 'إيه'), onPress: confirmSessionCity },
      ]);
    },
    [copy, router, sessionGeneration],
  );

  const check = useCallback(async () => {
    if (!userId) return;
    // Not awaited: a slow position fix must not hold up the questions.
    reportSessionCity(sessionGeneration, (city) =>
      copy('Your city was updated to {city}', 'تحدّثت مدينتك إلى {city}', { city }),
    );
    const newest = calls.begin();
    try {
      const answers = await request<BootstrapAnswers>('/api/mobile/bootstrap');
      if (!newest()) return;
      setSealEngraving(answers.sealEngraving);
      setMemorialAvatars(answers.memorialAvatars);
      const questions = dueQuestions(answers, sessionGeneration);
      await untilAnswered();
      // Asked again because the wait may be long: a newer check may have begun, or the answers
      // been sent.
      if (!newest()) return;
      setDue(questions);
      // The city waits for a check that finds no questions due, so its alert does not open along
      // with them.
      if (!questions && answers.confirmCity) await askForCity(answers.confirmCity);
    } catch {
      // The next activation tries again.
    }
  }, [userId, sessionGeneration, copy, askForCity, calls]);

  // `check` changes with the user and the generation, so a new sign-in runs this again and ends
  // the old subscription.
  useEffect(() => {
    check();
    return onActiveChange((active) => {
      if (active) check();
    });
  }, [check]);

  // Questions read for one generation are not shown to the next, even before its own check has
  // ended.
  if (!userId || due?.owner !== sessionGeneration) return null;
  const done = () => {
    // A check under way was asked before the answers were given.
    calls.drop();
    setDue(undefined);
    // The timeline was read before, when the server had nothing for this account.
    announcePosted();
  };
  return <Questions due={due} onDone={done} />;
}
