/** Opens an address outside the app: web pages in a tab of their own, others (mail, phone) by their apps. */
export async function openUrl(url: string): Promise<void> {
  // A computer has no app for places, so they open on a map in the web.
  const [, lat, lon] = /^geo:([^,]+),([^?]+)/.exec(url) ?? [];
  if (lat) return openUrl(`https://www.openstreetmap.org/?mlat=${lat}&mlon=${lon}&zoom=16`);
  if (!/^https?:/i.test(url)) window.location.assign(url);
  else window.open(url, '_blank', 'noopener');
}

/** No page can open the browser's settings. */
export const hasAppSettings: boolean = false;

export async function openAppSettings(): Promise<void> {
  throw new Error("Open your browser's settings for this site to change what Zemb may use.");
}

/** Hands the page over to another address, where the app lives in one. */
export function replaceAddress(url: string): void {
  window.location.replace(url);
}
