// In the order to test: each browser also names the ones that it descends from.
const BROWSERS = { Edg: 'Edge', Firefox: 'Firefox', Chrome: 'Chrome', Safari: 'Safari' };
const SYSTEMS = { Android: 'Android', iPhone: 'iPhone', Windows: 'Windows', Mac: 'Mac', Linux: 'Linux' };

const named = (names: Record<string, string>) =>
  Object.entries(names).find(([mark]) => navigator.userAgent.includes(mark))?.[1];

export const deviceName = (): string =>
  [named(BROWSERS) ?? 'Browser', named(SYSTEMS)].filter(Boolean).join(' · ');
