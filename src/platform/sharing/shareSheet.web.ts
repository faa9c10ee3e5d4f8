import { storedBlob } from '../storage/files.web';

const DOWNLOAD_START_MS = 60_000;

export async function offerText(message: string): Promise<boolean> {
  if (!navigator.share) return false;
  try {
    await navigator.share({ text: message });
    return true;
  } catch (error) {
    // Closing the sheet is an answer, not a failure.
    return (error as DOMException).name === 'AbortError';
  }
}

/** A download: browsers open their sheet only right after a tap, and a file is seldom ready by then. */
export async function shareFile(
  uri: string,
  options: { mimeType: string; dialogTitle?: string },
): Promise<void> {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([await storedBlob(uri)], { type: options.mimeType }));
  link.download = uri.slice(uri.lastIndexOf('/') + 1);
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), DOWNLOAD_START_MS);
}
