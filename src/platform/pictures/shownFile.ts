import { useEffect, useState } from 'react';
import { KEPT_FILE } from '../storage/fileStore';
import { files } from '../storage/files';

/** The address under which a view can load a kept file; nothing while it is being read. */
export function useShownFile(uri: string | undefined): string | undefined {
  const [read, setRead] = useState<{ uri: string; address: string }>();
  const kept = uri?.startsWith(KEPT_FILE);
  useEffect(() => {
    if (!uri || !kept) return;
    let wanted = true;
    files.shown(uri).then(
      (address) => wanted && setRead({ uri, address }),
      () => {},
    );
    return () => {
      wanted = false;
    };
  }, [uri, kept]);
  if (!kept) return uri;
  return read?.uri === uri ? read?.address : undefined;
}
