/**
 * Turns the notices for the platform into the bars that one build shows. `noticeBars` pushes the
 * update bar first, then the maintenance banner, then the targeted banners in their given order,
 * so the order of its steps is the order on the screen. What the user has dismissed is taken out
 * at the end, by key.
 */
export interface TargetedBanner {
  id: string;
  enabled: boolean;
  platform: string;
  /** The highest build that shows it; null for every build. */
  maxBuild: number | null;
  tone: string;
  title: string;
  body?: string;
  actionUrl?: string;
}

export interface PlatformNotices {
  android?: {
    minBuild?: number;
    softMinBuild?: number;
    latestBuild?: number;
    latestVersion?: string;
    releaseNotes?: string;
  };
  maintenanceBanner?: string;
  targetedBanners?: TargetedBanner[];
}

export interface NoticeBar {
  key: string;
  tone: 'info' | 'warn' | 'danger';
  text: string;
  lines?: number;
  action?: { label: string; url: string };
  dismissable: boolean;
}

const update = { label: 'Update', url: '/updates' };

/** The bars that this build shows, from top to bottom. */
export function noticeBars(
  notices: PlatformNotices | undefined,
  build: number,
  dismissed: string[],
): NoticeBar[] {
  if (!notices) return [];
  const { android = {}, maintenanceBanner, targetedBanners = [] } = notices;
  const bars: NoticeBar[] = [];

  // A bound that is absent or 0 asks for nothing. With `minBuild` 40 and `softMinBuild` 50, build
  // 39 must update, build 45 gets the soft bar and build 50 neither. The two never show together.
  if (android.minBuild && build < android.minBuild) {
    const text = `Update required · v${android.latestVersion ?? ''} (build ${android.latestBuild ?? ''})`;
    bars.push({ key: 'required-update', tone: 'danger', text, action: update, dismissable: false });
  } else if (android.softMinBuild && build < android.softMinBuild) {
    const notes = android.releaseNotes ? ` · ${android.releaseNotes}` : '';
    const text = `New Android build v${android.latestVersion ?? ''} available${notes}`;
    bars.push({ key: 'soft-update', tone: 'warn', text, lines: 2, action: update, dismissable: true });
  }
  if (maintenanceBanner) {
    bars.push({ key: 'maintenance', tone: 'danger', text: maintenanceBanner, dismissable: false });
  }
  for (const banner of targetedBanners) {
    const { id, enabled, platform, maxBuild, tone, title, body, actionUrl } = banner;
    // The bound is inclusive: with `maxBuild` 12, build 12 still shows the banner and build 13
    // does not.
    const forThisBuild = maxBuild === null || build <= maxBuild;
    if (!enabled || !['all', 'android'].includes(platform) || !forThisBuild) continue;
    // A tone other than `danger` or `warn` falls back to `info`.
    bars.push({
      key: id,
      tone: tone === 'danger' || tone === 'warn' ? tone : 'info',
      text: body ? `${title} — ${body}` : title,
      lines: 2,
      action: actionUrl ? { label: 'Open', url: actionUrl } : undefined,
      dismissable: true,
    });
  }
  // A bar that can't be dismissed stays even if its key is in `dismissed`.
  return bars.filter((bar) => !bar.dismissable || !dismissed.includes(bar.key));
}
