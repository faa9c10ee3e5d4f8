/** Names what is being sent: the same through every try, another for every new thing. */
export const KEY_HEADER = 'X-Zemb-Key';
