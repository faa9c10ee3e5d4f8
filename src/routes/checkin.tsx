import { Redirect } from 'expo-router';

/** The entry of the home-screen widget. */
export default function WidgetCheckInRoute() {
  return <Redirect href={{ pathname: '/composer', params: { kind: 'checkin' } }} />;
}
