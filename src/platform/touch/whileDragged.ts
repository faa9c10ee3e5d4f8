/** For a scroller: hears of the finger that drags it. The phone tells no more of one: not where it is, nor its touches. */
export const whileDragged = (begun: () => void, ended: () => void) => ({
  onScrollBeginDrag: begun,
  onScrollEndDrag: ended,
});
