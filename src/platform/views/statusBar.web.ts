/** A browser tab has no status bar to colour. */
export const StatusBar = (_props: { style?: 'light' | 'dark' | 'auto'; hidden?: boolean }) => null;
