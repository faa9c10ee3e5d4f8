import {
  createContext,
  type Dispatch,
  type SetStateAction,
  useCallback,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react';
import { accountScope } from '@/core/account';
import { lasting } from '@/core/data/begun';
import { dropCache, keptUnder, readCache, saveCache } from '@/core/data/offlineCache';
import { useLatest } from '@/core/latest';
import { useSession } from '@/core/session';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { createStore, type Store } from '@/core/store';
import { steadyNow } from '@/core/time/steadyNow';
import { ask } from '@/design/controls/alert';
import { clientVersion } from '@/design/publication/store';
import { SOLO_FACTS } from '../../soloGames';
import { useArcadeCopy } from '../../ui';
import type { Contest } from './recordsStore';
import { newRun, type SoloRun } from './results';

/** A game as it lies on its table, whether or not its screen is open. */
export interface LaidGame {
  /** It is there again at the next visit, until it is over. */
  stays: boolean;
  over: boolean;
  /** Of the campaign: the one that is being played. */
  level?: number;
  /** A store, so that a point draws anew what shows it and nothing else. */
  score: Store<number>;
  run: SoloRun;
  /** What `usePart` holds, by name. */
  parts: Map<string, unknown>;
}

interface Table {
  laid?: LaidGame;
  /** How often a screen has taken up the game. */
  visits: number;
}

const tableOf = ({ game, difficulty }: Contest) =>
  lasting<Table>(`solo.${game}.${difficulty}`, () => ({ visits: 0 }));

const newGame = (stays: boolean): LaidGame => ({
  stays,
  over: false,
  score: createStore(0),
  run: newRun(),
  parts: new Map(),
});

export function layAnew(contest: Contest): LaidGame {
  const laid = newGame(!SOLO_FACTS[contest.game].endsWhenLeft);
  tableOf(contest).laid = laid;
  return laid;
}

/** Whether it is there again at the next visit. */
export const goesOn = (contest: Contest, laid: LaidGame): boolean =>
  laid.stays && !laid.over && laid === tableOf(contest).laid;

export function takeUp(contest: Contest): LaidGame {
  const table = tableOf(contest);
  table.visits += 1;
  return table.laid && goesOn(contest, table.laid) ? table.laid : layAnew(contest);
}

/** A game as it is written down: a phone may end the app behind another one. */
interface KeptGame extends Pick<LaidGame, 'level' | 'run'> {
  version: string;
  score: number;
  parts: [name: string, part: unknown][];
}

/** JSON, with the sets and maps that some games hold. */
const writeSets = (value: unknown): string =>
  JSON.stringify(value, (_name, part) =>
    part instanceof Set ? { asSet: [...part] } : part instanceof Map ? { asMap: [...part] } : part,
  );
const readSets = <Value>(text: string): Value =>
  JSON.parse(text, (_name, part) =>
    part?.asSet ? new Set(part.asSet) : part?.asMap ? new Map(part.asMap) : part,
  );

const keptAs = ({ game, difficulty }: Contest) => `solo-game.${game}.${difficulty}`;

/** Writes a game down as it lies, or forgets one that does not go on. */
export async function keepLaid(userId: string, contest: Contest, laid: LaidGame): Promise<void> {
  if (!accountScope(userId)) return;
  if (!goesOn(contest, laid)) return dropCache(userId, keptAs(contest));
  const { level, score, run, parts } = laid;
  // The clock of the next start begins anew.
  const kept: KeptGame = {
    version: clientVersion,
    level,
    run: { ...run, started: run.started - steadyNow() },
    score: score.get(),
    parts: [...parts],
  };
  await saveCache(userId, keptAs(contest), writeSets(kept));
}

async function fetchLaid(userId: string, contest: Contest): Promise<void> {
  const text = await readCache<string>(userId, keptAs(contest));
  // Taken out once: one that cannot be drawn would else stop its player each time.
  dropCache(userId, keptAs(contest));
  const kept = text && readSets<KeptGame>(text);
  const table = tableOf(contest);
  if (!kept || kept.version !== clientVersion || table.laid) return;
  const { level, run, score, parts } = kept;
  table.laid = {
    ...newGame(true),
    level,
    run: { ...run, started: run.started + steadyNow() },
    score: createStore(score),
    parts: new Map(parts),
  };
}

/** False while the game that an earlier start of the app has left is laid on its table again. */
export function useFetchedGame(contest: Contest): boolean {
  const userId = useSession().userId ?? '';
  const [fetched, setFetched] = useState(
    () => tableOf(contest).laid !== undefined || keptUnder(userId, keptAs(contest)).length === 0,
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each screen
  useEffect(() => {
    if (!fetched) void fetchLaid(userId, contest).finally(() => setFetched(true));
  }, []);
  return fetched;
}

/**
 * Calls `back` when the screen is in front again after another one has taken up the same game: whoever follows a
 * notification out of a game may come to it anew, and play on there, before they go back to this one.
 */
export function useTakenUpElsewhere(contest: Contest, back: () => void): void {
  const table = tableOf(contest);
  const visit = useRef(table.visits);
  const newest = useLatest(back);
  useFocusEffect(
    useCallback(() => {
      if (visit.current === table.visits) return;
      newest();
      visit.current = table.visits;
    }, [table, newest]),
  );
}

/** The game on the screen. */
export const Laid = createContext(newGame(false));

/**
 * A state that belongs to the game, not to its screen. It is written down again and again, so it holds nothing but what
 * JSON keeps, and sets and maps of it.
 */
export function usePart<Part>(
  name: string,
  start: () => Part,
): [part: Part, set: Dispatch<SetStateAction<Part>>] {
  const { parts } = useContext(Laid);
  const [part, setPart] = useState(() => (parts.has(name) ? (parts.get(name) as Part) : start()));
  useEffect(() => void parts.set(name, part), [parts, name, part]);
  return [part, setPart];
}

/** Whether another game may take the place of this one: where it would else have stayed, its player is asked. */
export function useGivingWay(laid: LaidGame): () => Promise<boolean> {
  const { copy } = useArcadeCopy();
  return async () =>
    !laid.stays ||
    laid.over ||
    laid.run.reached <= 0 ||
    ask({
      title: copy('Start a new game?', 'تبدأ لعبة جديدة؟'),
      message: copy("You can't go on with this one later.", 'ما تقدر تكمل هذي بعدين.'),
      yes: copy('New game', 'لعبة جديدة'),
      no: copy('Cancel', 'إلغاء'),
      destructive: true,
    });
}
