import type { View } from 'react-native';

export function watchSight(view: View, told: (seen: boolean) => void): () => void {
  // One call may bring several changes of the view; the last is the newest.
  const observer = new IntersectionObserver((looks) => told(looks.at(-1)!.isIntersecting));
  observer.observe(view as unknown as Element);
  return () => observer.disconnect();
}
