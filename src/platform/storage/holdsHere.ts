const held = new Set<string>();

/** Takes a name for as long as somebody works under it; nothing when another does. The answer gives it back. */
export async function hold(name: string): Promise<(() => void) | undefined> {
  if (held.has(name)) return undefined;
  held.add(name);
  return () => void held.delete(name);
}

export const isHeld = async (name: string): Promise<boolean> => held.has(name);
