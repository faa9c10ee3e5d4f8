/** A phone's app has no reload. */
export function useReloadQuestion(_asks: boolean): void {}
export const askDuring = <Answer>(work: Promise<Answer>): Promise<Answer> => work;
