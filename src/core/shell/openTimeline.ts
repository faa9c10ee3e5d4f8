import { router } from 'expo-router';
import { store } from 'expo-router/build/global-state/store';

/** What is done on these screens ends with them: a match or a run, and a post that is being written or sent. */
const AT_WORK = [
  'composer',
  'arcade/table/[id]',
  'arcade/solo/[game]',
  'arcade/offline/[game]',
  'arcade/nearby',
];

/** Leads to the timeline: back to the one that lies beneath, or to another where something in between would be lost. */
export function openTimeline(params: { q?: string } = {}): void {
  const screens = store.state?.routes[0]?.state?.routes.map(({ name }) => name) ?? [];
  const above = screens.slice(screens.lastIndexOf('index') + 1);
  const lead = above.some((name) => AT_WORK.includes(name)) ? router.navigate : router.dismissTo;
  lead({ pathname: '/', params });
}
