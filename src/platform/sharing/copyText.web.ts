/** The older way, which takes what is selected. A field would take the focus. */
function copySelected(text: string): void {
  const words = Object.assign(document.createElement('span'), { textContent: text });
  words.style.cssText = 'position: fixed; top: 0; opacity: 0; white-space: pre-wrap';
  document.body.append(words);
  getSelection()!.selectAllChildren(words);
  const isCopied = document.execCommand('copy');
  words.remove();
  if (!isCopied) throw new Error('Please try again.');
}

export async function copyText(text: string): Promise<void> {
  try {
    // There is none without HTTPS, as from a server at home, and none to write to in another app's own browser.
    await navigator.clipboard.writeText(text);
  } catch {
    copySelected(text);
  }
}
