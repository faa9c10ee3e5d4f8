export type ServiceState = 'operational' | 'degraded' | 'partial' | 'full' | 'unknown';

/** A share from 0 to 1; null where nothing was recorded. */
export type Uptime = number | null;

export interface StatusComponent {
  id: string;
  name: string;
  description: string;
  uptime: Uptime;
  state: ServiceState;
  cells: { day: string; state: ServiceState }[];
}

export interface StatusGroup {
  id: string;
  name: string;
  uptime: Uptime;
  components: StatusComponent[];
}

export interface Incident {
  id: string;
  title: string;
  status: string;
  startedAt: string;
  updates: { id: string; status: string; createdAt: string; body: string }[];
}

export interface StatusOverview {
  overall: { state: ServiceState; headline: string; detail: string };
  available: boolean;
  lastCheckedAt?: string;
  days: string[];
  hasOlder: boolean;
  groups: StatusGroup[];
  openIncidents: Incident[];
}

/** The overview, the history or one incident, as it was asked for. */
export type StatusReport = Partial<StatusOverview> & { incidents?: Incident[]; incident?: Incident };

/** The windows of history are numbered from 0, the newest. */
export const OLDEST_PAGE = 39;

const COLORS: Partial<Record<ServiceState, string>> = {
  operational: '#16a34a',
  degraded: '#d97706',
  partial: '#dc2626',
  full: '#dc2626',
};

export const stateColor = (state: ServiceState) => COLORS[state] ?? '#64748b';

export const withUptime = ({ name, uptime }: { name: string; uptime: Uptime }) =>
  `${name} · ${uptime === null ? '—' : `${(uptime * 100).toFixed(2)}%`}`;
