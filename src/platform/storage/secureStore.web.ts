// The phone refuses such keys, so the browser does too: else a wrong key shows only on a phone.
function checked(key: string): string {
  if (!/^[\w.-]+$/.test(key)) throw new Error(`Not a key of the secure store: "${key}"`);
  return key;
}

export async function getItem(key: string): Promise<string | null> {
  return localStorage.getItem(checked(key));
}

export async function setItem(key: string, value: string): Promise<void> {
  localStorage.setItem(checked(key), value);
}

export async function deleteItem(key: string): Promise<void> {
  localStorage.removeItem(checked(key));
}

/** A browser says of each value whether it had room for it. */
export const setLastingItem = setItem;
