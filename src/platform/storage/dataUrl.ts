const reading = <Result>(start: (reader: FileReader) => void): Promise<Result> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as Result);
    reader.onerror = () => reject(reader.error);
    start(reader);
  });

/** A file's content as an address that a picture can show, kept in memory alone. */
export const dataUrl = (content: Blob): Promise<string> => reading((reader) => reader.readAsDataURL(content));

export const blobBytes = async (content: Blob): Promise<Uint8Array> =>
  new Uint8Array(await reading<ArrayBuffer>((reader) => reader.readAsArrayBuffer(content)));
