/** JSON text that remembers what it says. The device services and the messaging engine answer in it. */
export type Json<T> = string & { readonly says?: T };

export const json = <T>(value: T): Json<T> => JSON.stringify(value);

/** Reads such an answer: `await read(ZembNative.pushState())`. */
export const read = async <T>(answer: Promise<Json<T>>): Promise<T> => JSON.parse(await answer);
