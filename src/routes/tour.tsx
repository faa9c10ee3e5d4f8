import { Redirect } from 'expo-router';

/** Replays the first-run tour on the home screen. */
export default function Tour() {
  return <Redirect href={{ pathname: '/', params: { tour: 'replay' } }} />;
}
