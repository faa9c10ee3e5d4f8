/*
 * Plays key frames through the browser's own `element.animate`, and glides between poses with CSS
 * transitions. Both components turn a pose into CSS through `styleOf` and an ease through
 * `easing`. Key frames start in a layout effect, whose cleanup cancels them before new props start
 * another run; repeating ones wait for `whileInSight` to set them going.
 */
import { useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';
import { whileInSight } from '../views/inSight';
import type { Ease, GlideProps, KeyframesProps, Pose } from './animatedTypes';

const styleOf = ({ opacity, x, y, scale, rotate }: Pose) => {
  const transform = [
    x === undefined ? '' : `translateX(${x}px)`,
    y === undefined ? '' : `translateY(${typeof y === 'number' ? `${y}px` : y})`,
    rotate === undefined ? '' : `rotate(${rotate}deg)`,
    scale === undefined ? '' : `scale(${scale})`,
  ];
  // Absent parts leave only blanks, which CSS ignores. A pose without any part gives `none`, so
  // that a glide back to it still has a transform to go to.
  return { ...(opacity !== undefined && { opacity }), transform: transform.join(' ').trim() || 'none' };
};

const easing = (ease: Ease) => (typeof ease === 'string' ? ease : `cubic-bezier(${ease.join(',')})`);

export function Keyframes({
  frames,
  duration,
  ease = 'linear',
  repeat,
  skip = 0,
  running,
  style,
  children,
}: KeyframesProps) {
  const view = useRef<View>(null);
  useLayoutEffect(() => {
    if (!running) return;
    const element = view.current as unknown as HTMLElement;
    // The negative delay begins inside the frames: a `skip` of 300 with a duration of 1000 starts
    // at 30 percent. The fill holds the last frame until the cleanup cancels it.
    const animation = element.animate(
      frames.map((frame) => ({ ...styleOf(frame), offset: frame.at, easing: easing(ease) })),
      { duration, delay: -skip, iterations: repeat ? Number.POSITIVE_INFINITY : 1, fill: 'both' },
    );
    if (!repeat) return () => animation.cancel();
    animation.pause();
    // Its surroundings stand still, while the view may itself begin outside of the window.
    const rest = whileInSight(element.parentElement as unknown as View, () => {
      animation.play();
      return () => animation.pause();
    });
    return () => {
      rest();
      animation.cancel();
    };
  }, [frames, duration, ease, repeat, skip, running]);
  return (
    <View ref={view} style={style}>
      {children}
    </View>
  );
}

export function Glide({ to, duration, ease = 'ease', style, children }: GlideProps) {
  const glide = {
    ...styleOf(to),
    transitionProperty: 'opacity, transform',
    transitionDuration: `${duration}ms`,
    transitionTimingFunction: easing(ease),
  };
  return <View style={[style, glide]}>{children}</View>;
}
