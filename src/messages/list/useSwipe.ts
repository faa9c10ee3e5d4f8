/*
 * Lets a row of the conversation list be dragged sideways to pin, ping or uncover its buttons.
 * `createSwipe` holds the state of the gesture outside React and moves the row through an animated
 * value; `swipeRules` decides how far it goes and what a release means. React hears only of the
 * reveal, and of the open row through `onOpenRowChange`. The list owns `openRowId`, and a row that
 * no longer holds it springs back by itself.
 */
import { useEffect, useState } from 'react';
import { Animated, PanResponder } from 'react-native';
import { vibrateFor } from '@/core/audio/sounds';
import { useLatest } from '@/core/latest';
import { NATIVE_DRIVER } from '@/platform/motion/nativeDriver';
import {
  type Abilities,
  claimsDrag,
  OPEN_OFFSET,
  offsetFor,
  outcomeOf,
  PULSE_MS,
  revealAt,
  type Stage,
  stageAt,
} from './swipeRules';

export interface SwipeProps extends Abilities {
  rowId: string;
  /** The one row of the list whose buttons are out. */
  openRowId: string | null;
  /**
   * Called with the row's id as soon as a drag begins, and with null when it closes.
   */
  onOpenRowChange(rowId: string | null): void;
  disabled: boolean;
  onTapRow(): void;
  onPin(): void;
  onQuickPing(): void;
}

/** Made once for a row; `props` gives the newest ones at every step. */
function createSwipe(props: () => SwipeProps, show: (reveal: Stage) => void) {
  const position = new Animated.Value(0);
  // Where the row stood when the finger took it; `offset` is where it stands now.
  let base = 0;
  let offset = 0;
  let stage: Stage = 'none';
  let dragging = false;

  function rest(open: boolean) {
    base = offset = open ? OPEN_OFFSET : 0;
    stage = 'none';
    show(open ? 'trailing' : 'none');
    Animated.spring(position, {
      toValue: offset,
      tension: 210,
      friction: 24,
      useNativeDriver: NATIVE_DRIVER,
    }).start();
  }

  function close() {
    rest(false);
    props().onOpenRowChange(null);
  }

  function release(outcome: Stage) {
    // A mouse that lets go also clicks, which is no tap.
    setTimeout(() => {
      dragging = false;
    });
    if (outcome === 'trailing') {
      rest(true);
      props().onOpenRowChange(props().rowId);
      return;
    }
    close();
    if (outcome === 'ping') props().onQuickPing();
    if (outcome === 'pin') props().onPin();
  }

  const { panHandlers } = PanResponder.create({
    onMoveShouldSetPanResponder: (_event, { dx, dy }) => !props().disabled && claimsDrag(dx, dy),
    onPanResponderGrant() {
      dragging = true;
      // A drag continues from where the spring had got to. An open row at -148 pulled right by 100
      // stands at -48, which is past -64, so a slow release closes it.
      position.stopAnimation((stoppedAt) => {
        base = stoppedAt;
      });
      props().onOpenRowChange(props().rowId);
    },
    onPanResponderMove(_event, { dx }) {
      if (props().disabled) return;
      offset = offsetFor(base + dx, props());
      position.setValue(offset);
      const reached = stageAt(offset, props());
      // One pulse on entering a stage; moving within it, or back to none, is silent.
      if (reached !== stage && reached !== 'none') vibrateFor('navigation', PULSE_MS[reached]);
      stage = reached;
      show(revealAt(offset, props()));
    },
    onPanResponderRelease: (_event, { vx }) => release(outcomeOf(offset, vx, props())),
    onPanResponderTerminate: () => release('none'),
  });

  return {
    position,
    panHandlers,
    close,
    giveWay() {
      // Uses `rest`, not `close`: another row may just have become the open one, and reporting
      // null would take that from it.
      if (base !== 0 || offset !== 0) rest(false);
    },
    tap() {
      if (dragging) return;
      // While any row is open, a tap just closes it.
      if (props().openRowId === null) props().onTapRow();
      else close();
    },
  };
}

export function useSwipe(props: SwipeProps) {
  const [reveal, setReveal] = useState<Stage>('none');
  const newest = useLatest(() => props);
  // The initializer runs once, so a render in the middle of a drag does not replace the responder
  // or its state.
  const [swipe] = useState(() => createSwipe(newest, setReveal));
  const mayBeOpen = props.openRowId === props.rowId && !props.disabled;
  useEffect(() => {
    if (!mayBeOpen) swipe.giveWay();
  }, [mayBeOpen, swipe]);
  return { ...swipe, reveal };
}
