// What a match of Mafia tells everybody at the table.
import type { Pair } from '@/design/sentence';
import { calledHere, inWords } from '../seats';
import type { MafiaRole, MafiaState } from './mafia';

/**
 * Past this many lines tell drops the oldest, so a long match does not keep swelling the state.
 */
const EVENTS_KEPT = 60;

/**
 * The English names carry their article because they land in the middle of a sentence: "They were
 * the Doctor."
 */
const AS_NAMED: Record<MafiaRole, Pair> = {
  mafia: ['Mafia', 'مافيا'],
  doctor: ['the Doctor', 'الدكتور'],
  detective: ['the Detective', 'المحقق'],
  citizen: ['a Citizen', 'مواطن'],
};

export const SURVIVED: Pair = ['Everybody survived the night.', 'عدّى الليل والكل بخير.'];
export const NOBODY_OUT: Pair = ['Nobody was voted out.', 'ما طلع أحد بالتصويت.'];
export const TOWN_WON: Pair = ['The last of the Mafia is gone.', 'طلع آخر واحد من المافيا.'];
export const MAFIA_WON: Pair = [
  'Half of those left are Mafia: the town is theirs.',
  'نص الباقين مافيا، فصارت المدينة لهم.',
];
const GATHERING: Pair = ['Waiting for the town to gather.', 'ننتظر أهل المدينة يتجمعون.'];
const VOTE: Pair = ['Vote for a suspect, or skip.', 'صوّت على اللي تشك فيه، أو لا تصوّت على أحد.'];

export const opening = (mafia: number, players: number): Pair => [
  'The match begins with {mafia} Mafia among {players} players.',
  'بدت المباراة. اللاعبين: {players}، والمافيا منهم: {mafia}.',
  { mafia, players },
];

/** How somebody comes to be out, and who they turn out to have been. */
const ENDS = {
  night: [
    '{name} was eliminated in the night. They were {role}.',
    'المافيا طلّعت {name} بالليل. الدور كان: {role}.',
  ],
  vote: ['{name} was voted out. They were {role}.', 'التصويت طلّع {name}. الدور كان: {role}.'],
  left: ['{name} left the table. They were {role}.', 'انسحاب {name}. الدور كان: {role}.'],
} as const;

/**
 * The template keeps its blanks and the values travel beside it as a third element. The role goes
 * in as a pair of its own, so it is not tied to one language here.
 */
export const ended = (how: keyof typeof ENDS, name: string, role: MafiaRole): Pair => [
  ...ENDS[how],
  { name: calledHere(name), role: AS_NAMED[role] },
];

const headed = (told: Pair) => ({ headline: inWords(told).text, headlineTold: told });

export const lobbyHeadline = headed(GATHERING);

/**
 * Returns a new state and leaves the given one alone: the headline is replaced, and the same line
 * joins the end of the events.
 */
export function tell(state: MafiaState, told: Pair): MafiaState {
  return { ...state, ...headed(told), events: [...state.events, inWords(told)].slice(-EVENTS_KEPT) };
}

/** A day is headed by what the night brought. */
export function headlineOf(phase: 'night' | 'day' | 'vote', { headline, headlineTold }: MafiaState) {
  // Falls back on the plain text when the state holds no told headline.
  const news = headlineTold ?? headline;
  // The news is set inside the new headline: "Nobody was voted out." becomes "Nobody was voted
  // out. Night falls."
  if (phase === 'night') return headed(['{news} Night falls.', '{news} وحلّ الليل.', { news }]);
  // A vote puts its own prompt in place of the news.
  return phase === 'vote' ? headed(VOTE) : { headline, headlineTold };
}
