const reading = <Result>(start: (reader: FileReader) => void): Promise<Result> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as Result);
    reader.onerror = () => reject(reader.error);
    start(reader);
  });

/** A file's content as an address that a picture can show, kept in memory alone. */
export const dataUrl = (content: Blob): Promise<string> => reading((reader) => reader.readAsDataURL(content));

/** A phone gets them as a text, whose decoding holds up its screen: 64 kB take it up to 25 ms. */
const PIECE = 64 * 1024;

export async function blobBytes(content: Blob): Promise<Uint8Array> {
  const bytes = new Uint8Array(content.size);
  for (let start = 0; start < content.size; start += PIECE) {
    const piece = content.slice(start, Math.min(start + PIECE, content.size));
    bytes.set(new Uint8Array(await reading<ArrayBuffer>((reader) => reader.readAsArrayBuffer(piece))), start);
  }
  return bytes;
}
