import type { PickedMedia } from './libraryTypes';

/** A page lives on behind the browser's own dialogs. */
export const placeOfLatePhotos = async (): Promise<string | undefined> => undefined;

export const hasLatePhotos = (_place: string): boolean => false;

export const takeLatePhotos = (_place: string): PickedMedia[] => [];

export const dropLatePhotos = (): void => {};
