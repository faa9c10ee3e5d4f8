import { File } from 'expo-file-system';

const PIECE = 2 * 1024 * 1024;

const bytesOf = (piece: Blob) =>
  new Promise<Uint8Array>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(new Uint8Array(reader.result as ArrayBuffer));
    reader.onerror = () => reject(reader.error);
    reader.readAsArrayBuffer(piece);
  });

/** Writes an answer's body over a file, piece by piece: it may be larger than the script's memory. */
export async function writeBlob(uri: string, content: Blob): Promise<void> {
  const file = new File(uri);
  for (let start = 0; start === 0 || start < content.size; start += PIECE) {
    const end = Math.min(start + PIECE, content.size);
    file.write(await bytesOf(content.slice(start, end)), { append: start > 0 });
  }
}
