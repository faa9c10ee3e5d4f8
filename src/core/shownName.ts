/** What a person is called on screen. */
export const shownName = ({ displayName, name }: { displayName?: string | null; name: string }): string =>
  displayName || name;
