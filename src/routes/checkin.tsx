import { EntryRedirect } from '@/core/shell/EntryRedirect';

/** The entry of the home-screen widget. */
export default function WidgetCheckInRoute() {
  return <EntryRedirect to={{ pathname: '/composer', params: { kind: 'checkin' } }} />;
}
