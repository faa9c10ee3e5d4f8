import { useCallback } from 'react';
import { useWhileShown } from '@/core/time/whileShown';
import { ZembNative } from '@/platform/zembNative';

/** While the screen is shown, no notification rings for what it shows: `link` is where that would lead. */
export const useHush = (link: string): void =>
  useWhileShown(useCallback(() => ZembNative.pushHush(link), [link]));
