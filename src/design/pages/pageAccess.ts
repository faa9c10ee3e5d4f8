import type { FeatureFlags } from '@/core/data/features';
import { type RemoteData, useRemote } from '@/core/data/remote';
import type { RemotePage } from '../publication/pages';

export interface PageAccess {
  /** A page behind a feature stays hidden until the server has said that the feature is on. */
  canSee(page: RemotePage): boolean;
  features: RemoteData<FeatureFlags>;
}

export function usePageAccess(): PageAccess {
  const features = useRemote<FeatureFlags>('/api/mobile/features');
  const flags = features.data?.features;
  return {
    canSee: ({ requiresFeature }) => !requiresFeature || flags?.[requiresFeature] === true,
    features,
  };
}
