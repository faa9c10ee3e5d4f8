import { MARK } from './fileStore';

function onStored(matters: (key: string) => boolean, listener: () => void): () => void {
  const hear = ({ key }: StorageEvent) => {
    // No key: the whole storage was emptied.
    if (key === null || matters(key)) listener();
  };
  // A page that was left and comes back by the browser's Back goes on as it stood, and has heard nothing meanwhile.
  const comeBack = ({ persisted }: PageTransitionEvent) => {
    if (persisted) listener();
  };
  globalThis.addEventListener?.('storage', hear);
  globalThis.addEventListener?.('pageshow', comeBack);
  return () => {
    globalThis.removeEventListener?.('storage', hear);
    globalThis.removeEventListener?.('pageshow', comeBack);
  };
}

export const onItemChangedElsewhere = (key: string, listener: () => void) =>
  onStored((changed) => changed === key, listener);

export const onFolderChangedElsewhere = (folder: string, listener: () => void) =>
  onStored((changed) => changed.startsWith(MARK + folder), listener);
