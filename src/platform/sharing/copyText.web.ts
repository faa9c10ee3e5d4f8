/** Without HTTPS, as from a server at home, a browser copies only what is selected. A field would take the focus. */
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
  if (navigator.clipboard) await navigator.clipboard.writeText(text);
  else copySelected(text);
}
