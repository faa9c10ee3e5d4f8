import { files } from '@/platform/storage/files';

/** What a person can download of their account, and its name in the cache folder. */
export const ARCHIVES = {
  account: { path: '/api/export', fileName: 'zemb-account-export.zip' },
  photos: { path: '/api/export/photos', fileName: 'zemb-photos.zip' },
};

/** Archives stay for days while their owner is signed in: an app that was handed one may read it long after the sheet closed. */
export function removeArchives(): void {
  for (const { fileName } of Object.values(ARCHIVES)) {
    try {
      files.remove(files.cache + fileName);
    } catch {
      // The system empties the cache in its own time.
    }
  }
}
