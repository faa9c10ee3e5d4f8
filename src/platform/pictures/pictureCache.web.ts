/** The browser keeps the pictures itself, and empties its cache when an answer of the site tells it to. */
export async function clearPictureCaches(): Promise<void> {
  await fetch('/api/clear-cache', { method: 'POST' });
}
