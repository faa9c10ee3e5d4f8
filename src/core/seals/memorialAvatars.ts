import { useSyncExternalStore } from 'react';
import { createStore } from '@/core/store';

/** File names of the avatars of members who have died. */
const avatars = createStore<ReadonlySet<string>>(new Set());

/** What tells an avatar apart in every address it is shown under: its file name, in lower case. */
export function memorialAvatarKey(url?: string | null): string | undefined {
  const path = (url ?? '').split(/[?#]/, 1)[0];
  return path.slice(path.lastIndexOf('/') + 1).toLowerCase() || undefined;
}

export function setMemorialAvatars(list: unknown): void {
  if (Array.isArray(list)) avatars.set(new Set(list.filter((entry) => typeof entry === 'string')));
}

export function addMemorialAvatar(url?: string | null): void {
  const key = memorialAvatarKey(url);
  if (key && !avatars.get().has(key)) avatars.set((held) => new Set([...held, key]));
}

export function isMemorialAvatar(url?: string | null): boolean {
  const key = memorialAvatarKey(url);
  return key !== undefined && avatars.get().has(key);
}

export function useMemorialAvatar(url?: string | null): boolean {
  const answer = () => isMemorialAvatar(url);
  return useSyncExternalStore(avatars.subscribe, answer, answer);
}
