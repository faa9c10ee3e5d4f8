import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { failures } from '@/design/catalog/failures';
import { countTry } from '../account/tries';
import { clock, HOUR } from '../base/clock';
import { networkOf, PUBLIC } from '../base/gate';
import type { Area, House } from '../base/house';
import { read } from '../base/refusal';
import { sql } from '../base/sql';
import { newId } from '../base/store';
import { wordsIn } from '../status/words';

/** The few pages that the app opens in a browser. */
const tables = `
  CREATE TABLE appeal (
    id TEXT PRIMARY KEY,
    username TEXT NOT NULL,
    message TEXT NOT NULL,
    createdAt TEXT NOT NULL
  );
`;

interface SitePage {
  title: string;
  /** Written here, never by people, so it may hold markup. */
  body: string;
}

type Both = Record<'en' | 'ar', SitePage>;

const terms: Both = {
  en: {
    title: 'Terms of Use',
    body: `<p>Zemb is a private place for friends aged 21 and over.</p>
      <h2>Your account</h2><p>Use your real birthday and your own email address, and keep your password to yourself. One person, one account.</p>
      <h2>What you share</h2><p>What you write and photograph stays yours. Share only what you may share, and treat what friends share with you as theirs.</p>
      <h2>What we do not allow</h2><p>Harassment, threats, pictures of people who did not agree to them, and anything the law forbids. Accounts that do this are closed.</p>
      <h2>Leaving</h2><p>You can ask us to delete your account in the settings at any time.</p>`,
  },
  ar: {
    title: 'شروط الاستخدام',
    body: `<p>زمب مكان خاص للأصدقاء من عمر ٢١ سنة فما فوق.</p>
      <h2>حسابك</h2><p>استخدم تاريخ ميلادك الحقيقي وبريدك أنت، واحتفظ بكلمة مرورك لنفسك. لكل شخص حساب واحد.</p>
      <h2>ما تشاركه</h2><p>ما تكتبه وتصوّره يبقى ملكك. شارك ما يحق لك مشاركته فقط، واحترم ما يشاركه أصدقاؤك معك.</p>
      <h2>ما لا نسمح به</h2><p>المضايقة والتهديد وصور الأشخاص دون موافقتهم وكل ما يمنعه القانون. تُغلق الحسابات التي تفعل ذلك.</p>
      <h2>المغادرة</h2><p>يمكنك طلب حذف حسابك من الإعدادات في أي وقت.</p>`,
  },
};

const privacy: Both = {
  en: {
    title: 'Privacy Policy',
    body: `<p>We keep only what Zemb needs to work for you, and we sell none of it.</p>
      <h2>What we hold</h2><p>Your email address, birthday, gender and city; what you post, and who may see it; your phone number if you give it; what you watch and play; who you write to and when, but not what.</p>
      <h2>What we cannot read</h2><p>Your private messages. They are locked on your phone, and only you and the people you write to hold a key.</p>
      <h2>Your location</h2><p>Used to name your city and to list places near you, and not kept. A check-in keeps where the place is.</p>
      <h2>Your rights</h2><p>Download your data, or ask us to delete it, in the settings.</p>`,
  },
  ar: {
    title: 'سياسة الخصوصية',
    body: `<p>نحتفظ بما يحتاجه زمب ليخدمك، ولا نبيع شيئًا.</p>
      <h2>ما نحتفظ به</h2><p>بريدك وتاريخ ميلادك وجنسك ومدينتك، وما تنشره ومن يحق له رؤيته، ورقم جوالك إن أضفته، وما تشاهده وتلعبه، ومن تراسله ومتى، لا ما تكتبه.</p>
      <h2>ما لا نستطيع قراءته</h2><p>رسائلك الخاصة. تُقفل على جوالك، ولا يملك مفتاحها إلا أنت ومن تكتب إليهم.</p>
      <h2>موقعك</h2><p>نستخدمه لمعرفة مدينتك وعرض الأماكن القريبة منك، ولا نحتفظ به. أما تسجيل الحضور فيحفظ موقع المكان.</p>
      <h2>حقوقك</h2><p>حمّل بياناتك أو اطلب حذفها من الإعدادات.</p>`,
  },
};

const questions: Both = {
  en: {
    title: 'Frequently asked questions',
    body: `<h2>Who sees my posts?</h2><p>The audience that you choose for each one. With a private profile, strangers see none of them.</p>
      <h2>Can Zemb read my messages?</h2><p>No. Only your devices and those of the people you write to hold a key.</p>
      <h2>I forgot my Message PIN.</h2><p>Nobody can recover it. Devices that are unlocked already go on reading your messages.</p>
      <h2>How do I take my data with me, or leave?</h2><p>Open Settings, then Your data.</p>`,
  },
  ar: {
    title: 'الأسئلة الشائعة',
    body: `<h2>من يرى منشوراتي؟</h2><p>الجمهور الذي تختاره لكل منشور. ومع الحساب الخاص لا يراها الغرباء.</p>
      <h2>هل يقرأ زمب رسائلي؟</h2><p>لا. مفتاحها عند أجهزتك وأجهزة من تكتب إليهم فقط.</p>
      <h2>نسيت رمز الرسائل.</h2><p>لا يستطيع أحد استعادته. الأجهزة المفتوحة من قبل تستمر في قراءة رسائلك.</p>
      <h2>كيف آخذ بياناتي أو أغادر؟</h2><p>افتح الإعدادات ثم «بياناتك».</p>`,
  },
};

const status: Both = {
  en: {
    title: 'Zemb status',
    body: `<h2>Is your account closed by mistake?</h2><p>Tell us, and a person will look at it again.</p>
      <form data-send="/api/appeals" data-done="Thank you. We will write to your email address.">
        <label>Username<input name="username" required maxlength="60" autocapitalize="none"></label>
        <label>What happened?<textarea name="message" required maxlength="2000" rows="4"></textarea></label>
        <button>Send</button><p role="status"></p></form>`,
  },
  ar: {
    title: 'حالة زمب',
    body: `<h2>هل أُغلق حسابك بالخطأ؟</h2><p>أخبرنا، وسيراجعه شخص منا من جديد.</p>
      <form data-send="/api/appeals" data-done="شكرًا لك. سنكتب إلى بريدك.">
        <label>اسم المستخدم<input name="username" required maxlength="60" autocapitalize="none"></label>
        <label>ماذا حدث؟<textarea name="message" required maxlength="2000" rows="4"></textarea></label>
        <button>إرسال</button><p role="status"></p></form>`,
  },
};

const resetPassword: Both = {
  en: {
    title: 'Choose a new password',
    body: `<form data-send="/api/auth/reset-password" data-done="Done. You can sign in with your new password.">
        <label>New password<input name="newPassword" type="password" required minlength="8" autocomplete="new-password"></label>
        <button>Save password</button><p role="status"></p><a href="/" hidden>Sign in</a></form>`,
  },
  ar: {
    title: 'اختر كلمة مرور جديدة',
    body: `<form data-send="/api/auth/reset-password" data-done="تم. يمكنك الدخول بكلمة المرور الجديدة.">
        <label>كلمة المرور الجديدة<input name="newPassword" type="password" required minlength="8" autocomplete="new-password"></label>
        <button>حفظ</button><p role="status"></p><a href="/" hidden>تسجيل الدخول</a></form>`,
  },
};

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
  button { padding: .7rem 1.4rem; border: 0; border-radius: 999px; background: var(--accent); color: #fff; font: inherit; font-weight: 600; }`;

// Every form sends its fields, and the token of its address, to the call that it names. Then its link leads on.
const SCRIPT = `
  for (const form of document.forms) form.onsubmit = async (event) => {
    event.preventDefault();
    const note = form.querySelector('[role=status]');
    const fields = Object.fromEntries(new FormData(form));
    const token = new URLSearchParams(location.search).get('token');
    const answer = await fetch(form.dataset.send, { method: 'POST', headers: { 'content-type': 'application/json' },
      body: JSON.stringify(token ? { ...fields, token } : fields) }).catch(() => null);
    const refusal = answer?.ok ? null : await answer?.json().catch(() => null);
    note.textContent = answer?.ok ? form.dataset.done : words[refusal?.error] ?? words[''] ?? refusal?.error ?? 'Please try again.';
    if (!answer?.ok) return;
    form.querySelector('button').disabled = true;
    form.querySelector('a')?.removeAttribute('hidden');
  };`;

/** The refusals that an Arabic page may have to show. The empty one stands for all others. */
const REFUSALS = Object.fromEntries([
  ...failures.map(([english, arabic]) => [english, arabic]),
  ['', 'حاول مرة أخرى.'],
]);

const appealForm = z.object({ username: z.string().min(1).max(60), message: z.string().min(1).max(2000) });

function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  /** How the server does, as the app's own status screen tells it. */
  async function headline(locale: string): Promise<string> {
    const { allWell, someTrouble } = wordsIn(locale);
    const isInTrouble = await store.get(sql`SELECT 1 FROM outage WHERE endedAt IS NULL`);
    return isInTrouble ? `<p class="bad">${someTrouble}.</p>` : `<p class="good">${allWell}.</p>`;
  }

  interface Options {
    /** Whoever has the app here means its own screen at this address. */
    isForApp?(request: FastifyRequest): boolean;
    above?(locale: string): Promise<string>;
  }
  const show = (address: string, page: Both, { isForApp, above }: Options = {}) =>
    app.get<{ Querystring: { lang?: string; token?: string } }>(address, PUBLIC, async (request, reply) => {
      if (isForApp?.(request)) return reply.callNotFound();
      const { lang = request.headers['accept-language'] ?? '', token } = request.query;
      const locale = lang.startsWith('ar') ? 'ar' : 'en';
      const { title, body } = page[locale];
      const other = locale === 'ar' ? ['en', 'English'] : ['ar', 'العربية'];
      const kept = token ? `&token=${encodeURIComponent(token)}` : '';
      return reply
        .type('text/html')
        .header('referrer-policy', 'no-referrer')
        .send(`<!doctype html>
<html lang="${locale}" dir="${locale === 'ar' ? 'rtl' : 'ltr'}"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>${title}</title><style>${STYLE}</style>
<main><header><b>Zemb</b><a href="?lang=${other[0]}${kept}">${other[1]}</a></header><h1>${title}</h1>${(await above?.(locale)) ?? ''}${body}</main>
<script>const words = ${JSON.stringify(locale === 'ar' ? REFUSALS : {})};${SCRIPT}</script></html>`);
    });
  show('/terms', terms);
  show('/privacy', privacy);
  show('/faq', questions);
  show('/reset-password', resetPassword);
  show('/status', status, {
    isForApp: ({ cookies }) => cookies.zemb_mark !== undefined,
    above: headline,
  });

  app.post('/api/appeals', { ...PUBLIC, bodyLimit: 10_000 }, async (request) => {
    const { username, message } = read(appealForm, request.body);
    countTry(house, networkOf(request.ip), 'appeal');
    // Sent again after a lost answer it is the same appeal.
    await store.run(sql`INSERT INTO appeal (id, username, message, createdAt)
      SELECT ${newId()}, ${username}, ${message}, ${clock.date()}
      WHERE NOT EXISTS (SELECT 1 FROM appeal WHERE username = ${username} AND message = ${message}
        AND createdAt > ${new Date(clock.now() - HOUR)})`);
    return { ok: true };
  });
}

export const site: Area = { tables, routes };
