import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback } from 'react';

/** Replays the first-run tour on the home screen, which lies beneath every other one. */
export default function Tour() {
  const router = useRouter();
  useFocusEffect(
    useCallback(() => router.dismissTo({ pathname: '/', params: { tour: 'replay' } }), [router]),
  );
  return null;
}
