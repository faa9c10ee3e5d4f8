// What is new for the signed-in reader: told by the server while the app is in front, and else asked for now and then.
import { request } from '@/core/api';
import { isOffline, onConnection } from '@/core/connection';
import { joined } from '@/core/joined';
import { ORIGIN } from '@/core/mediaUrls';
import { createStore } from '@/core/store';
import { startPolling, whileActive } from '@/core/time/poller';
import { createCalls } from '@/core/wanted';
import { createEvent, endingAll } from '@/platform/event';
import { openLine } from '@/platform/network/line';
import { NEWS_PATH, type NewsAnswer, type NewsFrame, type NewsKind, type SentSight } from './frames';

/** A busy group chat signals many times a second. */
const GATHER_MS = 250;
const WITHOUT_LINE_MS = 30_000;

/** The newest thing that the reader has not met yet. */
export const newest = createStore<string | null>(null);
const calls = createCalls();
const { on, tell } = createEvent<[kind: NewsKind]>();

/** Asks what is new; answers whether anything has come since the last time. */
async function check(): Promise<boolean> {
  const wanted = calls.begin();
  const answer = await request<NewsAnswer>(NEWS_PATH);
  if (!wanted() || answer.newest === newest.get()) return false;
  newest.set(answer.newest);
  return answer.newest !== null;
}

/** After a time in which nobody could tell. */
async function catchUp() {
  tell('tables');
  tell('talk');
  tell('posts');
  if (await check()) tell('inbox');
}

/**
 * Does `work` once the last time has ended: on a slow line news comes faster than answers, and each reading would overtake
 * the one before. Nothing follows after `end`.
 */
function inTurn(work: () => unknown) {
  const listening = createCalls();
  const wanted = listening.begin();
  return { follow: joined(async () => wanted() && work()).afresh, end: listening.drop };
}

function holdLine(): () => void {
  const looking = inTurn(check);
  const heard = new Set<NewsKind>();
  let gathering: ReturnType<typeof setTimeout> | undefined;
  let stands = false;

  function passOn() {
    gathering = undefined;
    for (const kind of heard) tell(kind);
    if (heard.has('inbox') || heard.has('seen')) looking.follow().catch(() => {});
    heard.clear();
  }

  const line = openLine<NewsFrame>(ORIGIN + NEWS_PATH, {
    onOpen() {
      stands = true;
      catchUp().catch(() => {});
    },
    onFrame({ kind }) {
      heard.add(kind);
      gathering ??= setTimeout(passOn, GATHER_MS);
    },
    onBreak() {
      stands = false;
    },
  });
  let lost = 0;
  const stopListening = onConnection(() => {
    if (isOffline()) lost = Date.now();
    else line.hurry(lost);
  });
  const stopAsking = startPolling(() => stands || catchUp(), WITHOUT_LINE_MS, false);
  return () => {
    clearTimeout(gathering);
    stopAsking();
    stopListening();
    looking.end();
    line.end();
  };
}

/** Hears of news for the signed-in reader while the app is in front. The answer ends it. */
export function watchNews(): () => void {
  const end = whileActive(holdLine);
  return () => {
    end();
    calls.drop();
    newest.set(null);
  };
}

/** Calls `refresh` after news, one call after the other. The answer stops listening. */
export function onNews(kind: NewsKind, refresh: () => unknown): () => void {
  const { follow, end } = inTurn(refresh);
  return endingAll(
    on((told) => told === kind && follow()),
    end,
  );
}

/** The reader has looked at the list that has it. */
export async function seeNews(id: string) {
  await request(NEWS_PATH, { method: 'POST' });
  if (newest.get() === id) newest.set(null);
}

/** The reader has opened what some news led to: these count as read. */
export const readNews = (body: SentSight): Promise<unknown> => request(NEWS_PATH, { method: 'POST', body });
