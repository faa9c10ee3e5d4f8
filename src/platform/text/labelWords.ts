import { createContext, useContext } from 'react';

/** Gives the reader's words for a label that stands in English in the code. They come from above the device layer. */
export const LabelWords = createContext((label: string) => label);

export function useInWords(label: string | undefined): string | undefined {
  const inWords = useContext(LabelWords);
  return label && inWords(label);
}
