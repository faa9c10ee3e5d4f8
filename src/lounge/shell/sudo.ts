/*
 * Handles `sudo`, which either looks for an app update or opens a prompt that gathers the fields
 * of a new key or drop. The prompt lives in the lounge as `fieldPrompt`: `sudo` sets it,
 * `answerPrompt` takes one answer per submitted line and sends them together after the last, and
 * `cancelPrompt` drops it.
 */
import { wait } from '@/core/time/wait';
import { fetchManifest, installedInfo, megabytesOf } from '@/updates/manifest';
import { type Lounge, tell } from '../loungeStore';
import type { LoungeAction, LoungeFieldPrompt } from '../loungeTypes';
import type { Command } from './line';

/**
 * The key is the name under which the answer is sent, the label what the console shows. They
 * differ for `response`, which is asked for as "output".
 */
const field = (key: string, label = key) => ({ key, label });

const AUTHORING = {
  key: {
    opening: 'New entry key. It replaces the current one.',
    fields: [field('clue'), field('answer')],
    closing: 'Key set. The door has a new lock.',
  },
  drop: {
    opening: 'New hidden command.',
    fields: [field('command'), field('clue'), field('response', 'output')],
    closing: 'Drop armed. Leave clues.',
  },
};

async function lookForUpdate({ append, host }: Lounge, echo: string) {
  append('Reading package lists… done', echo);
  const manifest = await fetchManifest('stable');
  // Turns a missing manifest into a failure, so that `perform` handles it like a broken request.
  if (!manifest) throw new Error('No package index right now.');
  const installed = await installedInfo();
  // Compares the version codes and not the names. With 12 installed, a manifest of 12 or lower
  // ends here, while 13 goes on to the updater.
  if (manifest.versionCode <= installed.versionCode) {
    return append(
      `zemb-android is already the newest version (${installed.versionName}).\n0 upgraded, 0 newly installed.`,
    );
  }
  append(
    `Get:1 zemb-android ${manifest.versionName} (${manifest.versionCode}) [${megabytesOf(manifest)}]\nOpening the updater…`,
  );
  // Leaves the two lines above in view for 900 ms before the updater opens.
  await wait(900);
  host.openUpdater();
}

export const sudo: Command = (lounge, { lowered, typed }) => {
  const { loggedIn, viewer } = lounge.get();
  if (loggedIn && lowered.replace(/\s+/g, ' ') === 'ze-get update') {
    return lounge.perform(
      () => lookForUpdate(lounge, typed),
      'ze-get: could not reach the package index. Try again.',
    );
  }
  // Past this check `lowered` can be nothing but "key" or "drop", which is what makes the lookup
  // in `AUTHORING` below valid. A guest who types "ze-get update" gets this refusal too.
  if (!loggedIn || !viewer?.canAuthor || (lowered !== 'key' && lowered !== 'drop')) {
    return lounge.append('Nice try. This incident will be reported.', typed);
  }
  const { opening, fields } = AUTHORING[lowered];
  lounge.append(opening, typed);
  lounge.set({ fieldPrompt: { action: lowered, fields, values: {}, step: 0 } });
};

export async function answerPrompt(lounge: Lounge, prompt: LoungeFieldPrompt, answer: string) {
  // An empty line leaves the prompt at the same field.
  if (!answer) return;
  const { action, fields, step } = prompt;
  const { key, label } = fields[step];
  const values = { ...prompt.values, [key]: answer };
  // The answer to a key is masked, since entries stay readable in the console.
  lounge.append(`${label}> ${key === 'answer' ? '••••' : answer}`);
  // For a drop, steps 0 and 1 move on to the next field. At step 2, 2 + 1 is no longer below 3,
  // and the values are sent.
  if (step + 1 < fields.length) return lounge.set({ fieldPrompt: { ...prompt, values, step: step + 1 } });
  // Closed before sending, so after a failure the answers are gone and `sudo` has to be entered
  // again.
  lounge.set({ fieldPrompt: null });
  await lounge.perform(async () => {
    await tell({ action, ...values } as LoungeAction);
    lounge.append(AUTHORING[action].closing);
  }, 'Try again.');
}

export function cancelPrompt(lounge: Lounge) {
  // Also empties the half-typed answer, which would otherwise stand in the row as a command.
  // Nothing has reached the server by then, because the values are sent with the last answer.
  lounge.set({ fieldPrompt: null, command: '' });
  lounge.append('Cancelled.');
}
