/** Whether the browser's Back or Forward has loaded this page. A phone opens the app at its links alone. */
export const wasLoadedByBack = (): boolean => false;
