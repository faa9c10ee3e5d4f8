/** Nobody shares with a browser. */
export const isShareLink = (_link: string): boolean => false;

export const stageShare = async (): Promise<Record<string, string>> => ({});
