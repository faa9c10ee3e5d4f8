/*
 * Builds the warning that a person reads before signing out with work still unsent. It gathers
 * what is left from several stores of one user, turns each item into a short name in the reader's
 * language, and joins the first few into a list. Kinds of work without a name in the tables are
 * passed over in silence, so a new kind has to be added there to be mentioned.
 */
import { GAME_NAMES, type SoloGame } from '@/android/arcade/catalogue';
import { unsentOf } from '@/android/offline/leftovers';
import { queued } from '@/android/offline/outbox';
import { keptDrafts } from '@/composer/draft/keptDraft';
import { summaryOf } from '@/composer/screen/kindTexts';
import { keptKinds } from '@/core/outgoing/shelf';
import type { CopyChooser } from '@/design/copy';
import type { Pair } from '@/design/sentence';

/**
 * Counted in the name alone: one of 61 characters is cut to 60 and gets an ellipsis.
 */
const LONGEST = 60;
const MOST = 5;

/** That a Poof was seen, or its screen captured, is nothing that anybody would miss. */
const POOF_DEEDS: Record<string, Pair | undefined> = {
  report: ['Your report of a Poof', 'بلاغك عن بوف'],
  react: ['Your reaction to a Poof', 'تفاعلك مع بوف'],
  discard: ['The deletion of your Poof', 'حذف بوفك'],
};

/** By the names under which they are kept. Those without one are named by their content, or missed by nobody. */
const KINDS: Record<string, Pair | undefined> = {
  messages: ['Your message in a chat', 'رسالتك في محادثة'],
  'taken-back': ['The unsending of your message', 'سحب رسالتك'],
  comments: ['Your comment', 'تعليقك'],
  poofs: ['Your Poof', 'بوفك'],
  'boof-replies': ['Your reply to a Poof', 'ردك على بوف'],
  support: ['Your message to Support', 'رسالتك للدعم'],
  reports: ['Your report of an issue', 'بلاغك عن مشكلة'],
  forms: ['Your answers on a page', 'إجاباتك في صفحة'],
};

const shortened = (text: string) => (text.length > LONGEST ? `${text.slice(0, LONGEST)}…` : text);

/** Names what a sign-out would delete from this device; empty when everything has been sent. */
export async function unsentNotice(userId: string, chooser: CopyChooser): Promise<string> {
  // A store that cannot be read makes the whole notice fail; the caller has a general warning for
  // that.
  const { copy, line, pick } = chooser;
  const waiting = await queued(userId);
  const drafts = await keptDrafts(userId);
  // Results are named by their game, once each: three unsent results of one game make one line.
  const results = await unsentOf(userId, 'solo-results');
  const deeds = await unsentOf(userId, 'boof-deeds');
  const givenUp = await unsentOf(userId, 'given-up');
  // The deed is the last part of the path: "/a/12/react" gives "react". A deed that the table
  // lacks gives undefined and is dropped below.
  const deedOf = (path: string) => POOF_DEEDS[path.slice(path.lastIndexOf('/') + 1)];
  // The order decides what is seen, since the notice shows just the first few names. Unnamed deeds
  // and kinds become empty lists, which `flatMap` takes out, so they do not count towards the rest
  // either.
  const names = [
    ...deeds.map(({ path }) => deedOf(path)).flatMap((deed) => (deed ? pick(deed) : [])),
    ...waiting.map(({ preview }) => preview || copy('Photo or voice note', 'صورة أو تسجيل صوتي')),
    ...drafts.map((part) => summaryOf(part, chooser)),
    ...keptKinds(userId)
      .map((kind) => KINDS[kind])
      .flatMap((name) => (name ? pick(name) : [])),
    ...givenUp.map(({ draft }) =>
      copy('The deletion of “{words}”', 'حذف «{words}»', { words: String(draft) }),
    ),
    ...[...new Set(results.map(({ place }) => place))].map((game) =>
      copy('Your result in {game}', 'نتيجتك في {game}', { game: pick(GAME_NAMES[game as SoloGame]) }),
    ),
  ];
  if (names.length === 0) return '';
  // With seven names, five are listed and the last line says 2 more. With five or fewer the number
  // is not above zero and that line is left out.
  const more = names.length - MOST;
  return [
    copy('This has not been sent yet, and would be deleted:', 'هذا ما انرسل لسا، وراح ينحذف:'),
    ...names.slice(0, MOST).map((name) => line('• {name}', { name: shortened(name) })),
    ...(more > 0 ? [copy('• {more} more', '• {more} غيرها', { more })] : []),
  ].join('\n');
}
