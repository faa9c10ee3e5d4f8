import { files } from '@/platform/storage/files';

const keptFile = () => `${files.documents}zemb-design-publication-v1.json`;

async function read(): Promise<string | null> {
  try {
    return files.exists(keptFile()) ? await files.readText(keptFile()) : null;
  } catch {
    return null;
  }
}

let reading: Promise<string | null> | undefined;

/** What an earlier run was given; null without a readable copy. */
export function readDesign(): Promise<string | null> {
  reading ??= read();
  return reading;
}

export const keepDesign = (text: string): Promise<void> => files.write(keptFile(), text);
