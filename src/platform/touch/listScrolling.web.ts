/** The long list's scroller is a plain element here, which would take the phone's settings for attributes. */
export const LIST_SCROLLING = {};
