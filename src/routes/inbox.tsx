/*
 * Shows the inbox as a page of its own, with standalone set.
 */
import { InboxScreen } from '@/inbox/InboxScreen';

export default function Inbox() {
  return <InboxScreen standalone />;
}
