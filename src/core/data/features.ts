import { useRemote } from './remote';

/** The server's switches. A missing one counts as on or off, as the feature that reads it says. */
export interface FeatureFlags {
  features: Record<string, boolean>;
}

export function useFeatureFlags(): Record<string, boolean> | undefined {
  return useRemote<FeatureFlags>('/api/mobile/features').data?.features;
}
