import { useEffect, useRef, useState } from 'react';
import { type Outcome, type RunOptions, useAction } from '@/core/action';
import { request } from '@/core/api';
import { isOffline, onConnection } from '@/core/connection';
import { lasting } from '@/core/data/begun';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { worthRetrying } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { announcePosted } from '@/core/posting/postEvents';
import { alert, ask, choose } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import { inReadersLanguage } from '@/design/readersLanguage';
import { endingAll } from '@/platform/event';
import { onLeave } from '@/platform/system/appState';
import {
  type AccountSettings,
  type EmailConfirmation,
  SETTINGS_PATH,
  type SettingsCommand,
} from '../accountSettings';
import { COMMANDS, type Edits } from './edits';
import { createTyped } from './typed';

export const SAVED = 'Saved.';

const TYPING_PAUSE = 700;

/** Outlives the pages, and ends with its account. */
const typed = () => lasting('settings', createTyped);

/** What the cards of one page share: the account's settings, what was typed, one action at a time and its result. */
export function useSettingsForm() {
  const { copy } = useCopy();
  const remote = useRemote<AccountSettings>(SETTINGS_PATH);
  const action = useAction();
  /** What waits for a button, such as a PIN, and ends with the page. */
  const [edits, setEdits] = useState<Edits>({});
  // Another device may have changed whatever is not being edited here.
  useRefreshWhenShown(() => remote.refresh().then(() => isOffline() || typed().follow()));
  const [status, setStatus] = useState('');
  const isOpen = useRef(true);
  useEffect(
    () => () => {
      isOpen.current = false;
    },
    [],
  );

  /** Whoever has left the page while it was saving still learns that it was not, and need not type it again. */
  async function tellAfterwards(title: string, message: string, tryAgain: (() => unknown) | false) {
    if (!tryAgain) return alert(title, message);
    const [yes, no] = [copy('Try again', 'حاول مرة ثانية'), copy('Cancel', 'إلغاء')];
    if (await ask({ title, message, yes, no, isLasting: true })) tryAgain();
  }

  /** The status line takes the text that the work answers, or its failure. */
  async function run(
    work: () => Promise<string>,
    options: Pick<RunOptions, 'fallback' | 'deed' | 'setting'> = {},
  ): Promise<Outcome> {
    const { fallback = copy('Your settings were not saved.', 'ما انحفظت إعداداتك.') } = options;
    return action.run(
      async () => {
        setStatus('');
        setStatus(await work());
      },
      {
        ...options,
        quiet: true,
        onError(message, failure) {
          if (isOpen.current) return setStatus(message);
          const tryAgain = worthRetrying(failure) && (() => run(work, options));
          void tellAfterwards(inReadersLanguage(fallback), message, tryAgain);
        },
      },
    );
  }

  /** The controls show what the server says afterwards, never what was sent. */
  async function followed<Answer>(change: Promise<Answer>): Promise<Answer> {
    const answer = await change.catch((failure) => {
      // Only its answer may have been lost, or that of an earlier try: the controls then show what holds.
      void remote.refresh();
      throw failure;
    });
    await remote.reload();
    // Wherever its writer has gone on to, their name or photo still stands as it was.
    if (!isOpen.current) announcePosted();
    return answer;
  }

  /** Two switches of the profile do not take each other's place, nor do two favourites. */
  function chosenBy(command: SettingsCommand): string {
    if (command.action === 'profile') return Object.keys(command.input).join();
    return command.action === 'favorite' ? `favorite ${command.kind}` : command.action;
  }

  /** For work that is running already. Where "Saved." is not the whole truth, `statusOf` words the server's answer. */
  const send = async (
    command: SettingsCommand,
    statusOf = (_answer: EmailConfirmation) => SAVED,
    headers?: Record<string, string>,
  ): Promise<string> => {
    const options = { method: 'POST', body: command, again: true, chooses: chosenBy(command), headers };
    const answer = await followed(request<EmailConfirmation | null>(SETTINGS_PATH, options));
    return answer ? statusOf(answer) : SAVED;
  };

  /** No way out but an answer: a slip beside it would lose one of the two. */
  const decide = (theirs: string, ours: string) =>
    choose(
      copy('Changed on another device', 'تغيّر من جهاز ثاني'),
      copy(
        'There it says: “{theirs}”\nHere you wrote: “{ours}”',
        'المكتوب هناك: «{theirs}»\nوالمكتوب هنا: «{ours}»',
        { theirs, ours },
      ),
      [
        { text: copy('Keep that one', 'خلّ اللي هناك'), answer: 'theirs' },
        { text: copy('Use this one', 'احفظ اللي هنا'), answer: 'ours' },
      ],
    );

  const pause = useRef<ReturnType<typeof setTimeout>>(undefined);
  const saveTexts = useLatest(() => {
    clearTimeout(pause.current);
    const waiting = JSON.stringify(typed().texts());
    if (waiting === '{}') return;
    void run(() => followed(typed().save(decide)).then(() => SAVED), { deed: waiting });
  });
  // The system may end an app that was put away, so that counts as leaving the page too.
  useEffect(() => {
    typed().takeUp();
    saveTexts();
    return endingAll(
      onLeave(saveTexts),
      onConnection(() => isOffline() || saveTexts()),
      saveTexts,
    );
  }, [saveTexts]);

  /** `stored` comes with words, and not with what is chosen by a tap. */
  function edit(field: string, text: string, stored?: string): void {
    if (!(field in COMMANDS)) {
      setEdits((held) => ({ ...held, [field]: text }));
      return;
    }
    typed().type(field, text, stored);
    clearTimeout(pause.current);
    pause.current = setTimeout(saveTexts, TYPING_PAUSE);
  }

  return {
    remote,
    busy: action.busy,
    status,
    setStatus,
    edits: { ...edits, ...typed().use() },
    edit,
    clearEdits: () => setEdits({}),
    run,
    send,
    save: (command: SettingsCommand) => run(() => send(command), { deed: JSON.stringify(command) }),
    /** For a choice that this device has made already: whatever else is being saved, the last one is sent last. */
    follow: (command: SettingsCommand) => run(() => send(command), { setting: command.action }),
  };
}

export type SettingsForm = ReturnType<typeof useSettingsForm>;

/** Of the cards that wait for the account's settings. */
export interface SectionProps {
  form: SettingsForm;
  settings: AccountSettings;
}
