/** From the recorded outages to what the status screen shows. Days are those of UTC. */
import { formatDate } from '@/core/time/dates';
import {
  type Incident,
  OLDEST_PAGE,
  type ServiceState,
  type StatusComponent,
  type StatusOverview,
  type Uptime,
} from '@/support/status/report';
import { DAY, HOUR, MINUTE } from '../base/clock';
import { LONGEST_SILENCE, type Outage, type Service, type Watch } from './watch';
import type { Words } from './words';

const DAYS_A_PAGE = 30;

const GROUPS: { id: keyof Words['groups']; services: Service[] }[] = [
  { id: 'app', services: ['server', 'mail'] },
  { id: 'media', services: ['uploads'] },
];

/**
 * In milliseconds. An end before the start means that none of the time was watched.
 */
type Span = [from: number, to: number];

/** How much of a span the outages cover together. They come in the order in which they began. */
function downtime(outages: Outage[], [from, to]: Span): number {
  // Time before counted is already dealt with, so overlaps count once. In a span from 0 to 100,
  // outages 10–40 and 30–60 add 30 and then 20, together 50. Out of order, the later one would
  // move counted to 60 and the 10–40 would add nothing.
  let down = 0;
  let counted = from;
  for (const { startedAt, endedAt } of outages) {
    const end = Math.min(endedAt ?? to, to);
    down += Math.max(0, end - Math.max(startedAt, counted));
    counted = Math.max(counted, end);
  }
  return down;
}

/**
 * Null stands for no watched time, which is not the same as no uptime. The divisor of at least 1
 * avoids 0 / 0 when a span starts and ends at the same moment.
 */
const uptimeOf = (outages: Outage[], [from, to]: Span): Uptime =>
  to < from ? null : 1 - downtime(outages, [from, to]) / Math.max(1, to - from);

function dayState(outages: Outage[], [from, to]: Span): ServiceState {
  if (to < from) return 'unknown';
  const down = downtime(outages, [from, to]);
  if (down === 0) return 'operational';
  // The limits belong to the worse state: 10 minutes are degraded, exactly 15 are partial, and
  // exactly 4 hours are full.
  return down < 15 * MINUTE ? 'degraded' : down < 4 * HOUR ? 'partial' : 'full';
}

export function incidentOf({ id, service, startedAt, endedAt }: Outage, words: Words): Incident {
  const { trouble, meaning } = words.services[service];
  const update = (step: string, status: string, at: number, body: string) => ({
    id: `${id}-${step}`,
    status,
    createdAt: new Date(at).toISOString(),
    body,
  });
  // Updates run newest first, so the end is put before the start.
  const updates = [update('start', words.noticed, startedAt, meaning)];
  if (endedAt !== null) {
    updates.unshift(
      update('end', words.resolved, endedAt, words.backAfter(Math.round((endedAt - startedAt) / MINUTE))),
    );
  }
  return {
    id,
    title: trouble,
    status: endedAt === null ? words.ongoing : words.resolved,
    startedAt: new Date(startedAt).toISOString(),
    updates,
  };
}

interface Records {
  watch: Watch;
  /** Oldest first. */
  outages: Outage[];
  now: number;
}

export function overviewOf({ watch, outages, now }: Records, page: number, words: Words): StatusOverview {
  // Midnight at the start of the page's oldest day. At noon of day 100, page 0 starts at 100 + 1 -
  // 30 = 71 and ends with today; page 1 covers days 41 to 70.
  const first = (Math.floor(now / DAY) + 1 - (page + 1) * DAYS_A_PAGE) * DAY;
  const starts = Array.from({ length: DAYS_A_PAGE }, (_, day) => first + day * DAY);
  const days = starts.map((start) =>
    formatDate(start, words.locale, { month: 'short', day: 'numeric', timeZone: 'UTC' }),
  );
  /** Nothing is claimed for the time before the first check. */
  const watched = (from: number, length: number): Span => [
    Math.max(from, watch.since),
    Math.min(from + length - 1, now),
  ];
  // For a page wholly before the first check this span ends before it starts, and each uptime on
  // it becomes null.
  const shown = watched(first, DAYS_A_PAGE * DAY);
  // Without the server nothing else works either.
  const hitting = (services: Service[]) =>
    outages.filter(({ service }) => service === 'server' || services.includes(service));
  const open = outages.filter(({ endedAt }) => endedAt === null);

  // The state looks at the service's own open outage, while uptime and cells also count those of
  // the server.
  function componentOf(id: Service): StatusComponent {
    const { name, description } = words.services[id];
    const own = hitting([id]);
    return {
      id,
      name,
      description,
      uptime: uptimeOf(own, shown),
      state: open.some(({ service }) => service === id) ? 'full' : 'operational',
      cells: starts.map((start, place) => ({ day: days[place], state: dayState(own, watched(start, DAY)) })),
    };
  }

  // A single open outage makes the whole partial, however many there are. If the last check is too
  // long ago, available turns false, whatever the state says.
  return {
    overall: {
      state: open.length ? 'partial' : 'operational',
      headline: open.length ? words.someTrouble : words.allWell,
      detail: words.checked,
    },
    available: now - watch.checkedAt <= LONGEST_SILENCE,
    lastCheckedAt: new Date(watch.checkedAt).toISOString(),
    days,
    hasOlder: page < OLDEST_PAGE && watch.since < first,
    groups: GROUPS.map(({ id, services }) => ({
      id,
      name: words.groups[id],
      uptime: uptimeOf(hitting(services), shown),
      components: services.map(componentOf),
    })),
    openIncidents: open.map((outage) => incidentOf(outage, words)),
  };
}
