/** "1 point", "2 points": for lines in English. Arabic has more forms, which `counted` of `design/sentence` tells. */
export const howMany = (count: number, thing: string): string => `${count} ${thing}${count === 1 ? '' : 's'}`;
