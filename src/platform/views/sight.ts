import { Dimensions, type View } from 'react-native';

// The system does not tell, so the view is asked for its place. What scrolls nearer counts before it shows.
const LOOK_MS = 250;
const AHEAD = 200;

/** Tells whether the view is inside the window, at first and whenever that changes. */
export function watchSight(view: View, told: (seen: boolean) => void): () => void {
  let held: boolean | undefined;
  const look = () => {
    const { top, bottom } = view.getBoundingClientRect();
    const seen = bottom >= -AHEAD && top <= Dimensions.get('window').height + AHEAD;
    if (seen !== held) told(seen);
    held = seen;
  };
  look();
  const looks = setInterval(look, LOOK_MS);
  return () => clearInterval(looks);
}
