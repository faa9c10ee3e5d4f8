export interface MemorialCard {
  /** "forgive", "tasbih", or any other name for the declaration of faith. */
  card: string;
  /** How many readers have said it. */
  count: number;
  mine?: boolean;
}

export interface Memorial {
  /** "her", or anything else for him. */
  pronoun?: string;
  cards: MemorialCard[];
}
