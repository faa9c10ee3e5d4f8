import type { PickedMedia } from './libraryTypes';

/** What is chosen for a page that a phone has dropped meanwhile is lost. */
export const placeOfLatePhotos = async (): Promise<string | undefined> => undefined;

export const hasLatePhotos = (_place: string): boolean => false;

export const takeLatePhotos = (_place: string): PickedMedia[] => [];

export const dropLatePhotos = (): void => {};
