import { usePathname } from 'expo-router';
import { type ReactNode, useEffect } from 'react';
import { Loading } from '@/design/controls/Loading';
import { replaceAddress } from '@/platform/system/openUrl';
import { keepsPath, WEB_FULL, WEB_PORT } from './webPort';

/** In a partial web build, hands every page that the build does not serve itself to the web site. */
export function WebHandoff({ signedIn, children }: { signedIn: boolean; children: ReactNode }) {
  const path = usePathname();
  const leaves = WEB_PORT && !WEB_FULL && (!signedIn || !keepsPath(path));
  useEffect(() => {
    if (leaves) replaceAddress(signedIn ? path : '/');
  }, [leaves, signedIn, path]);
  return leaves ? <Loading kind="blank" /> : children;
}
