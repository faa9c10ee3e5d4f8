// On a phone the app runs once, so nobody else changes what it has stored.

/** Calls the listener when another tab of the app has changed this item of the secure store. */
export const onItemChangedElsewhere = (_key: string, _listener: () => void) => () => {};

/** Calls the listener when another tab of the app has added or removed a file in this folder. */
export const onFolderChangedElsewhere = (_folder: string, _listener: () => void) => () => {};
