/** From 3 to 10 Arabic counts a thing by its plural, and from 11 on by its singular again. */
export const isFew = (count: number): boolean => count % 100 >= 3 && count % 100 <= 10;
