/** What often stands behind a link and does not belong to it, for a pattern's brackets. */
export const BEHIND = `.,:;!?)\\]»”'"،؛؟`;

/**
 * What follows the "://" of a link in a text, for a pattern. A bracket that closes one in the link stays in it: the
 * addresses of many films end so.
 */
export const WRITTEN_ADDRESS =
  `(?:[^\\s<>"]*\\([^\\s<>"()]*\\)(?=[${BEHIND}]*(?:[\\s<>"]|$))` + `|[^\\s<>"]+[^\\s<>"${BEHIND}])`;
