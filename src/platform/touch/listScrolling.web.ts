/** The long list's scroller is a plain element here, which would take the phone's settings for attributes. */
export const LIST_SCROLLING = {};

/** What the keys reach stands above this room at the end, where a dock may float over the list. */
export const clearAbove = (room?: number): object => ({ scrollPaddingBottom: room });
