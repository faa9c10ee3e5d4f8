/*
 * Builds the texts that the terminal prints, from the state or the server answers passed in,
 * without changing anything. Several of them leave parts out: what a person may not do or has not
 * reached yet gets no line.
 */
import { formatDate } from '@/core/time/dates';
import type { HiddenCommandResult, Leader, LoungeViewer, MemberCard } from '../loungeTypes';

/**
 * The part of the lounge's state that the prompt and the help text depend on.
 */
interface Standing {
  loggedIn: boolean;
  loginName: string;
  viewer?: LoungeViewer;
}

export const WELCOME = `Welcome. You’ve reached the most obscure corner of Zemb.

For the worthy, the ambitious, and the dangerously curious. Every discovery comes with a risk.`;

export const MELTDOWN = [
  'rm: /system … gone',
  'rm: /users … gone',
  'rm: /memories … gone',
  'rm: /zemb … gone',
  'kernel panic: not syncing: nothing left to sync',
];

export const promptFor = (who: string, rank?: string) => `${who}@zemb:~${rank === 'root' ? '#' : '$'}`;

/**
 * A member named "ada" with the rank root gets "ada@zemb:~#", a guest "guest@zemb:~$". A name that
 * is blank after trimming becomes "user".
 */
export const promptOf = ({ loggedIn, loginName, viewer }: Standing) =>
  promptFor(loggedIn ? loginName.trim() || 'user' : 'guest', viewer?.rank);

export function bootText(now: number): string {
  const time = formatDate(now, 'en-US', {
    weekday: 'short',
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
  });
  return [
    'Zemb OS 1.0 zemb tty1',
    '[ ok ] mounted /lounge',
    '[ ok ] started geeks.service',
    `Last login: ${time} on ttys001`,
  ].join('\n');
}

/**
 * Names the pin commands for those with `canPin` alone. This decides what is listed, not what
 * runs: the command table holds them for every member.
 */
export function helpText({ loggedIn, viewer }: Standing): string {
  if (!loggedIn) return 'help · ls · cat · clear · login · exit';
  const pinning = viewer?.canPin ? ' · pin <#> · unpin <#>' : '';
  return [
    'help · ls · cat · clear · feed · exit',
    'whoami · uptime · top',
    `post [--stake n] <text> · reply <#> <text> · open <#> · +1 <#> · -1 <#>${pinning}`,
    'Some commands aren’t listed.',
  ].join('\n');
}

/**
 * `next` and `firsts` yield a falsy value when there is nothing to tell, and the filter then drops
 * the whole line instead of leaving a gap.
 */
export function memberCard({ username, rank, points, next, posts, keys, finds, firsts, streak }: MemberCard) {
  return [
    `${promptFor(username ?? 'anon', rank)}  [${rank}] · ${points} pts`,
    next && `next: ${next.name} at ${next.at}`,
    `posts ${posts} · keys ${keys} · drops ${finds.length} · streak ${streak}d`,
    firsts.length > 0 && `first to find: ${firsts.join(', ')}`,
  ]
    .filter(Boolean)
    .join('\n');
}

/**
 * Pads the place to 3 characters and the name to 16, so the points line up in a monospaced font. A
 * longer name is not cut and pushes its points to the right. An empty list joins to an empty
 * string, which gives way to "Nobody yet."
 */
export const leaderboard = (leaders: Leader[]) =>
  leaders
    .map(
      ({ username, points, rank }, place) =>
        `${String(place + 1).padEnd(3)}${(username ?? 'anon').padEnd(16)}${points} [${rank}]`,
    )
    .join('\n') || 'Nobody yet.';

/**
 * The points are announced on a fresh find alone: 10 for the first finder, 5 for a later one.
 * Running the command again prints just its output.
 */
export const findText = ({ output = '', fresh, first }: HiddenCommandResult) =>
  fresh ? `${output}\n\n${first ? '★ First to find it. +10 pts' : 'Found. +5 pts'}` : output;
