import { useUnstableGlobalHref } from 'expo-router';
import { UNSTABLE_UnhandledLinkingContext as LinkContext } from 'expo-router/build/react-navigation/native';
import { useContext, useEffect } from 'react';
import { onSignOut } from '../session/signOutTasks';
import { awaitEntry } from './EntryRedirect';

/** Open to everybody, or nowhere in particular. */
const OPEN = ['', 'auth', 'signup', 'updates'];

function awaitClosed(link: string, userId?: string) {
  const path = link.replace(/^\/*/, '');
  if (!OPEN.includes(path.split(/[/?#]/)[0])) awaitEntry(`/${path}`, userId);
}

/**
 * Where the app was opened, until its reader moves on. After a long absence the device still knows its person, and the
 * server only then says that the sign-in has ended.
 */
let opened: { at: string; userId: string } | null | undefined;
onSignOut(() => {
  opened = null;
});

/** Keeps a link to a page that only opens with a sign-in: of the first address, or tapped beside the running app. */
export function ClosedLink({ userId }: { userId: string | null }) {
  const { lastUnhandledLink: link, setLastUnhandledLink } = useContext(LinkContext);
  const at = useUnstableGlobalHref();

  useEffect(() => {
    if (!link) return;
    if (!userId) awaitClosed(link);
    // Somebody who signs out and in again has seen it.
    setLastUnhandledLink(undefined);
  }, [link, userId, setLastUnhandledLink]);

  useEffect(() => {
    if (userId) {
      if (opened === undefined) opened = { at, userId };
      else if (opened?.at !== at) opened = null;
    } else if (opened) {
      awaitClosed(opened.at, opened.userId);
      opened = null;
    }
  }, [userId, at]);
  return null;
}
