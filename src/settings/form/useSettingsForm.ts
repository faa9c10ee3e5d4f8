import { useEffect, useRef, useState } from 'react';
import { type RunOptions, useAction } from '@/core/action';
import { request } from '@/core/api';
import { isOffline } from '@/core/connection';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { failureKind, worthRetrying } from '@/core/failure';
import { useLatest } from '@/core/latest';
import type { Saved } from '@/core/time/autosave';
import { alert, ask } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import { inReadersLanguage } from '@/design/readersLanguage';
import {
  type AccountSettings,
  type EmailConfirmation,
  SETTINGS_PATH,
  type SettingsCommand,
} from '../accountSettings';
import { type Edits, unsavedIn } from './edits';

export const SAVED = 'Saved.';

/** What the cards of one page share: the account's settings, what was typed, one action at a time and its result. */
export function useSettingsForm() {
  const { copy } = useCopy();
  const remote = useRemote<AccountSettings>(SETTINGS_PATH);
  const action = useAction();
  const [edits, setEdits] = useState<Edits>({});
  /** What the account has of them. It goes on showing as it was typed, though the server may have tidied it. */
  const [saved, setSaved] = useState<Edits>({});
  const followAccount = useLatest(() => {
    if (isOffline()) return;
    setEdits((held) => unsavedIn(held, saved));
    setSaved({});
  });
  // Another device may have changed whatever is not being edited here.
  useRefreshWhenShown(useLatest(() => remote.refresh().then(followAccount)));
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
    if (await ask({ title, message, yes, no })) tryAgain();
  }

  /** The status line takes the text that the work answers, or its failure. */
  async function run(
    work: () => Promise<string>,
    options: Pick<RunOptions, 'fallback' | 'deed' | 'setting'> = {},
  ): Promise<Saved> {
    const { fallback = copy('Your settings were not saved.', 'ما انحفظت إعداداتك.') } = options;
    let mayPass = false;
    const outcome = await action.run(
      async () => {
        setStatus('');
        setStatus(await work());
      },
      {
        ...options,
        quiet: true,
        onError(message, failure) {
          mayPass = worthRetrying(failure);
          if (isOpen.current) setStatus(message);
          else
            void tellAfterwards(inReadersLanguage(fallback), message, mayPass && (() => run(work, options)));
        },
      },
    );
    return outcome === 'failed' && mayPass ? 'later' : outcome;
  }

  /**
   * For work that is running already. The controls show what the server says afterwards, never what was sent. Where
   * "Saved." is not the whole truth, `statusOf` words the server's answer.
   */
  async function send(
    command: SettingsCommand,
    finished?: SettingsCommand,
    statusOf = (_answer: EmailConfirmation) => SAVED,
  ): Promise<string> {
    const post = (body: SettingsCommand) =>
      request<EmailConfirmation>(SETTINGS_PATH, { method: 'POST', body, again: true });
    const answer = await post(command).catch(async (failure) => {
      if (finished && failureKind(failure) === 'refused') await post(finished);
      // Only its answer may have been lost, or that of an earlier try: the controls then show what holds.
      void remote.refresh();
      throw failure;
    });
    await remote.reload();
    return statusOf(answer);
  }

  return {
    remote,
    busy: action.busy,
    status,
    setStatus,
    edits,
    edit: (key: string, text: string) => setEdits((held) => ({ ...held, [key]: text })),
    saved,
    settle: (done: Edits) => setSaved((held) => ({ ...held, ...done })),
    clearEdits: () => setEdits({}),
    run,
    send,
    /** When the server refuses the command, `finished` is still saved; the status line tells why. */
    save: (command: SettingsCommand, finished?: SettingsCommand) =>
      run(() => send(command, finished), { deed: JSON.stringify(command) }),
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
