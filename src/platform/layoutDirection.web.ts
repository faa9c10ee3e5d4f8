/** A page is left-to-right unless it says otherwise. */
export function neverMirrorLayout() {}
