import { useCopy } from '@/design/copy';

/** Chooses between two texts by the reader's language alone: no publication replaces them. */
export function useOwnWords(): (en: string, ar: string) => string {
  const { ar: isArabic } = useCopy();
  return (en, ar) => (isArabic ? ar : en);
}
