import { MARK } from './fileStore';

function onStored(matters: (key: string) => boolean, listener: () => void): () => void {
  const hear = ({ key }: StorageEvent) => {
    // No key: the whole storage was emptied.
    if (key === null || matters(key)) listener();
  };
  globalThis.addEventListener?.('storage', hear);
  return () => globalThis.removeEventListener?.('storage', hear);
}

export const onItemChangedElsewhere = (key: string, listener: () => void) =>
  onStored((changed) => changed === key, listener);

export const onFolderChangedElsewhere = (folder: string, listener: () => void) =>
  onStored((changed) => changed.startsWith(MARK + folder), listener);
