import { failures } from '@/design/catalog/failures';
import type { BothPages } from './pages';

const STYLE = `
  :root { color-scheme: light dark; --paper: #f5f1eb; --ink: #2a292e; --soft: #6f6961; --accent: #e62f17; --line: #d9d2c8; }
  @media (prefers-color-scheme: dark) { :root { --paper: #1f1e22; --ink: #f3efe9; --soft: #b3aca4; --line: #45434a; } }
  body { margin: 0; background: var(--paper); color: var(--ink); font: 17px/1.65 system-ui, sans-serif; }
  main { max-width: 36rem; margin: 0 auto; padding: 3rem 1.25rem; }
  header { display: flex; justify-content: space-between; color: var(--soft); }
  header b { color: var(--accent); } a { color: inherit; }
  h1 { line-height: 1.2; } h2 { margin-top: 2rem; font-size: 1.05rem; }
  .good::before, .bad::before { content: '●'; color: #1f9d63; margin-inline-end: .5rem; }
  .bad::before { color: var(--accent); }
  label { display: block; margin: 1rem 0; color: var(--soft); }
  input, textarea { display: block; box-sizing: border-box; width: 100%; margin-top: .3rem; padding: .7rem; border: 1px solid var(--line); border-radius: 10px; background: transparent; color: var(--ink); font: inherit; }
  [type=checkbox] { display: inline; width: auto; margin: 0; margin-inline-end: .5rem; }
  button { padding: .7rem 1.4rem; border: 0; border-radius: 999px; background: var(--accent); color: #fff; font: inherit; font-weight: 600; }`;

// Every form sends its fields, and the token of its address, to the call that it names. Then its link leads on, also where
// the address has expired. A page in place of an answer comes from a café's network, say, and nothing has been done.
const SCRIPT = `
  for (const form of document.forms) form.onsubmit = async (event) => {
    event.preventDefault();
    const note = form.querySelector('[role=status]');
    const button = form.querySelector('button');
    button.disabled = true;
    const fields = Object.fromEntries(new FormData(form));
    const token = new URLSearchParams(location.search).get('token');
    const answer = await fetch(form.dataset.send, { method: 'POST', headers: { 'content-type': 'application/json' },
      body: JSON.stringify(token ? { ...fields, token } : fields) }).catch(() => null);
    const said = await answer?.json().catch(() => null);
    const isDone = !!said && answer.ok;
    note.textContent = isDone ? form.dataset.done : words[said?.error] ?? words[''] ?? said?.error ?? 'Please try again.';
    button.disabled = isDone;
    if (said) form.querySelector('a')?.removeAttribute('hidden');
  };`;

/** The refusals that an Arabic page may have to show. The empty one stands for all others. */
const REFUSALS = Object.fromEntries([
  ...failures.map(([english, arabic]) => [english, arabic]),
  ['', 'حاول مرة أخرى.'],
]);

interface Shown {
  locale: 'en' | 'ar';
  /** Markup before the page's own. */
  above: string;
  /** What the address was opened with: the link to the other language keeps it. */
  token?: string;
}

export function pageInHtml(page: BothPages, { locale, above, token }: Shown): string {
  const { title, body } = page[locale];
  const isArabic = locale === 'ar';
  const [other, name] = isArabic ? ['en', 'English'] : ['ar', 'العربية'];
  const kept = token ? `&token=${encodeURIComponent(token)}` : '';
  return `<!doctype html>
<html lang="${locale}" dir="${isArabic ? 'rtl' : 'ltr'}"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>${title}</title><style>${STYLE}</style>
<main><header><b>Zemb</b><a href="?lang=${other}${kept}">${name}</a></header><h1>${title}</h1>${above}${body}</main>
<script>const words = ${JSON.stringify(isArabic ? REFUSALS : {})};${SCRIPT}</script></html>`;
}
