// tools/web/libraries.cjs puts this in the place of the web library's own, for the app and its libraries alike.
import type { ScaledSize } from 'react-native';
import { frame, onFrameChange } from './frame';
import type { Frame } from './frameShape';

let held: { of: Frame; size: ScaledSize } | undefined;

/** The same object until the frame changes: `useWindowDimensions` would else draw everything twice. */
function get(): ScaledSize {
  const of = frame();
  if (held?.of !== of) {
    held = { of, size: { width: of.width, height: of.height, scale: window.devicePixelRatio, fontScale: 1 } };
  }
  return held.size;
}

type Listener = (sizes: { window: ScaledSize; screen: ScaledSize }) => void;
const listeners = new Set<Listener>();

onFrameChange(() => {
  for (const listener of [...listeners]) listener({ window: get(), screen: get() });
});

export default {
  get,
  addEventListener(_change: 'change', listener: Listener) {
    listeners.add(listener);
    return { remove: () => void listeners.delete(listener) };
  },
  removeEventListener: (_change: 'change', listener: Listener) => void listeners.delete(listener),
};
