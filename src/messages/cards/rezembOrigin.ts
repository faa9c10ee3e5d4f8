const OWN_NAMES = ['zemb', 'kdl', 'زمب'];

/** The place where a re-posted post was written, without the app's own name; null when nothing else is left. */
export function trimmedOrigin(label: string | null | undefined): string | null {
  let origin = label?.trim() ?? '';
  const name = OWN_NAMES.find((own) => origin.toLowerCase().startsWith(`${own} `));
  if (name) origin = origin.slice(name.length).trim();
  return origin && !OWN_NAMES.includes(origin.toLowerCase()) ? origin : null;
}
