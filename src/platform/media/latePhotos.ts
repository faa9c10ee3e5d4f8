import { File } from 'expo-file-system';
import type { ImagePickerResult } from 'expo-image-picker';
import { NativeModules } from 'react-native';
import { files } from '../storage/files';
import { randomUuid } from '../system/random';
import type { PickedMedia } from './libraryTypes';
import { videoLength } from './video';

/** There while the camera or the picker is open, and after nothing was chosen. */
const NOTE = `${files.cache}awaited-photos.json`;
/**
 * Copies of what was chosen. The library also gives the camera a file in here to write to, and removes it afterwards: unless
 * the app has ended.
 */
export const PICKED_FILES = `${files.cache}ImagePicker/`;
const LONGEST_WAIT = 60 * 60_000;

interface Note {
  place: string;
  at: number;
  /** The files that were there before. */
  others: string[];
}

let late: { place: string; media: PickedMedia[] } | undefined;

/**
 * Opens the camera or the picker for a place in the app, told by its address. The system may end the app behind them, or
 * only its window; `placeOfLatePhotos` then leads back.
 */
export async function awaitingPhotos(place: string | undefined, open: () => Promise<ImagePickerResult>) {
  files.remove(NOTE);
  if (!place) return open();
  const note: Note = { place, at: Date.now(), others: files.list(PICKED_FILES) };
  await files.write(NOTE, JSON.stringify(note)).catch(() => {});
  let canceled = false;
  try {
    const answer = await open();
    ({ canceled } = answer);
    return answer;
  } finally {
    // A window that goes hears of none either, and the next one gets what was chosen.
    if (!canceled) files.remove(NOTE);
  }
}

/** The library itself hands on nothing that comes before its code runs. Ours keeps what was chosen. */
async function chosen(): Promise<PickedMedia[]> {
  const found: { uri: string; mimeType: string }[] = await NativeModules.ZembDevice.takeChoice();
  const copies = found.map(async ({ uri, mimeType }): Promise<PickedMedia> => {
    const [type, ending] = mimeType.split('/');
    const copy = `${files.cache}${randomUuid()}.${ending}`;
    await files.copy(uri, copy);
    const isVideo = type === 'video';
    const durationMs = isVideo ? await videoLength(copy).catch(() => 0) : 0;
    return { uri: copy, mimeType, type: isVideo ? 'video' : 'image', durationMs };
  });
  // One that cannot be read does not cost the others.
  return (await Promise.all(copies.map((copy) => copy.catch(() => [])))).flat();
}

const taken = (others: string[]): PickedMedia[] =>
  files
    .list(PICKED_FILES)
    .filter((uri) => !others.includes(uri) && (new File(uri).size ?? 0) > 0)
    .map((uri) => ({ uri, mimeType: 'image/jpeg', type: 'image', durationMs: 0 }));

/** For the start of the app: where the photos belong that came when the system had ended it. */
export async function placeOfLatePhotos(): Promise<string | undefined> {
  if (!files.exists(NOTE)) return undefined;
  const note: Note = JSON.parse(await files.readText(NOTE));
  files.remove(NOTE);
  if (Date.now() - note.at > LONGEST_WAIT) return undefined;
  // Some cameras also name the file in their answer.
  const fromCamera = taken(note.others);
  const media = fromCamera.length > 0 ? fromCamera : await chosen();
  late = { place: note.place, media: media.map((each) => ({ ...each, asChosen: true })) };
  return media.length > 0 ? note.place : undefined;
}

export const hasLatePhotos = (place: string): boolean => late?.place === place && late.media.length > 0;

/** Hands them out once. */
export function takeLatePhotos(place: string): PickedMedia[] {
  if (late?.place !== place) return [];
  const { media } = late;
  late = undefined;
  return media;
}

/** They belong to whoever was signed in. */
export function dropLatePhotos(): void {
  late = undefined;
}
