import { useCallback } from 'react';
import { request } from '@/core/api';
import { useWhileShown } from '@/core/time/whileShown';
import { apiLevel } from '@/platform/system/deviceInfo';
import { ZembNative } from '@/platform/zembNative';
import type { PostSocialAction } from '@/post/postDetail';
import type { ThreadAction } from '../state/records';

/** Android 14, the first that tells of screenshots without the right to see all photos. */
const FIRST_LEVEL = 34;

/** Posts and conversations are told alike. */
const SCREENSHOT: PostSocialAction & ThreadAction = { action: 'screenshot' };

/** Tells the server, at the path `key`, of every screenshot taken while the screen is shown. */
export function useScreenshotReport(key: string, enabled: boolean): void {
  useWhileShown(
    useCallback(() => {
      if (!enabled || apiLevel < FIRST_LEVEL) return;
      const listening = ZembNative.addListener('screenshot', (taken) => {
        if (taken.key === key) request(key, { method: 'POST', body: SCREENSHOT }).catch(() => {});
      });
      ZembNative.screenshotWatch(key).catch(() => {});
      return () => {
        listening.remove();
        ZembNative.screenshotUnwatch(key).catch(() => {});
      };
    }, [key, enabled]),
  );
}
