/**
 * Holds the fixed text of the site's pages, in English and Arabic, as title and body. The routes
 * pair each page with an address, and pageInHtml picks the language and sets the body into the
 * document as it stands. The forms are plain markup: the script in that document reads data-send
 * for where to post and data-done for what to say after success. So attribute and field names here
 * are a contract with that script and with the calls that receive the fields.
 */
export interface SitePage {
  /**
   * Used twice without escaping, in the title element and in the heading above the body, so a body
   * starts below that heading and needs no h1 of its own.
   */
  title: string;
  /** Written here, never by people, so it may hold markup. */
  body: string;
}

/** One page in both languages. */
export type BothPages = Record<'en' | 'ar', SitePage>;

/**
 * The type demands both languages but cannot tell whether they say the same, so a changed rule has
 * to be changed twice. Numbers in the Arabic text use Arabic digits: a search for 21 does not find
 * the age there.
 */
export const terms: BothPages = {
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

/**
 * The promise about chats, with its exceptions for Poofs and game tables, is made again in the
 * questions below. Whoever changes it here has four texts to keep in step, two pages in two
 * languages.
 */
export const privacy: BothPages = {
  en: {
    title: 'Privacy Policy',
    body: `<p>We keep only what Zemb needs to work for you, and we sell none of it.</p>
      <h2>What we hold</h2><p>Your email address, birthday, gender, city and devices; what you post, and who may see it; your phone number if you give it; what you look at, watch and play; who you write to and when, but not what. What you delete stays in the deletion record for 30 days.</p>
      <h2>What we cannot read</h2><p>Your messages in chats. They are locked on your phone, and only you and the people you write to hold a key. Replies to Poofs and what is written at a game table are not locked like that.</p>
      <h2>Your location</h2><p>Used to name your city and to list places near you, and not kept. A check-in keeps where the place is.</p>
      <h2>Your rights</h2><p>Download your data, or ask us to delete it, in the settings.</p>`,
  },
  ar: {
    title: 'سياسة الخصوصية',
    body: `<p>نحتفظ بما يحتاجه زمب ليخدمك، ولا نبيع شيئًا.</p>
      <h2>ما نحتفظ به</h2><p>بريدك وتاريخ ميلادك وجنسك ومدينتك وأجهزتك، وما تنشره ومن يحق له رؤيته، ورقم جوالك إن أضفته، وما تشاهده وتلعبه، ومن تراسله ومتى، لا ما تكتبه. وما تحذفه يبقى في سجل الحذف ٣٠ يومًا.</p>
      <h2>ما لا نستطيع قراءته</h2><p>رسائلك في المحادثات. تُقفل على جوالك، ولا يملك مفتاحها إلا أنت ومن تكتب إليهم. أما الردود على البوفات وما يُكتب على طاولات اللعب فلا تُقفل هكذا.</p>
      <h2>موقعك</h2><p>نستخدمه لمعرفة مدينتك وعرض الأماكن القريبة منك، ولا نحتفظ به. أما تسجيل الحضور فيحفظ موقع المكان.</p>
      <h2>حقوقك</h2><p>حمّل بياناتك أو اطلب حذفها من الإعدادات.</p>`,
  },
};

/**
 * Labels from the app, such as the switch for sharing posts and the names of the audiences, are
 * quoted here as plain text. Nothing ties them to the app's own words, so a label renamed there
 * has to be renamed here by hand.
 */
export const questions: BothPages = {
  en: {
    title: 'Frequently asked questions',
    body: `<h2>Who sees my posts?</h2><p>The audience that you choose for each one. What is for all your friends they can share with theirs, unless you switch off “Allow friends to share my posts”. Apart from that, with a private profile strangers see only what you post to a whole group that they belong to: “Girls only · Public”, “Men only · Public” or “Zemb Primes”.</p>
      <h2>Can Zemb read my messages?</h2><p>Not those in your chats: only your devices and those of the people you write to hold a key. Replies to Poofs and what is written at a game table are not locked like that.</p>
      <h2>I forgot my Message PIN.</h2><p>Nobody can recover it. Devices that are unlocked already go on reading your messages.</p>
      <h2>How do I take my data with me, or leave?</h2><p>Open Settings, then Your data.</p>`,
  },
  ar: {
    title: 'الأسئلة الشائعة',
    body: `<h2>من يرى منشوراتي؟</h2><p>الجمهور الذي تختاره لكل منشور. وما تنشره لكل أصدقائك يمكنهم مشاركته مع أصدقائهم، ما لم توقف «السماح للأصحاب بمشاركة زمباتي». وفيما عدا ذلك لا يرى الغرباء مع الحساب الخاص إلا ما تنشره لمجموعة كاملة هم منها: «للبنات فقط · عام» أو «للرجال فقط · عام» أو «زمب برايمز».</p>
      <h2>هل يقرأ زمب رسائلي؟</h2><p>لا يقرأ محادثاتك: مفتاحها عند أجهزتك وأجهزة من تكتب إليهم فقط. أما الردود على البوفات وما يُكتب على طاولات اللعب فلا تُقفل هكذا.</p>
      <h2>نسيت رمز الرسائل.</h2><p>لا يستطيع أحد استعادته. الأجهزة المفتوحة من قبل تستمر في قراءة رسائلك.</p>
      <h2>كيف آخذ بياناتي أو أغادر؟</h2><p>افتح الإعدادات ثم «بياناتك».</p>`,
  },
};

/**
 * The route puts the current headline about the server above this body. The script uses the first
 * button and the element with the status role without checking for them, so the form needs both.
 * The lengths 60 and 2000 repeat those of appealForm, which refuses anything longer. An appeal
 * gets the same answer whether the account is closed, open or unknown, so the text shown
 * afterwards has to keep its “if”.
 */
export const status: BothPages = {
  en: {
    title: 'Zemb status',
    body: `<h2>Is your account closed by mistake?</h2><p>Tell us, and a person will look at it again.</p>
      <form data-send="/api/appeals" data-done="Thank you. If this account is closed, we will write to its email address.">
        <label>Username<input name="username" required maxlength="60" autocapitalize="none"></label>
        <label>What happened?<textarea name="message" required maxlength="2000" rows="4"></textarea></label>
        <button>Send</button><p role="status"></p></form>`,
  },
  ar: {
    title: 'حالة زمب',
    body: `<h2>هل أُغلق حسابك بالخطأ؟</h2><p>أخبرنا، وسيراجعه شخص منا من جديد.</p>
      <form data-send="/api/appeals" data-done="شكرًا لك. إن كان هذا الحساب مغلقًا فسنكتب إلى بريده.">
        <label>اسم المستخدم<input name="username" required maxlength="60" autocapitalize="none"></label>
        <label>ماذا حدث؟<textarea name="message" required maxlength="2000" rows="4"></textarea></label>
        <button>إرسال</button><p role="status"></p></form>`,
  },
};

/** Every other sign-in ends with a new password: one that was mistyped unseen leaves its owner none. */
const SHOW_PASSWORD = "form.newPassword.type = checked ? 'text' : 'password'";

/**
 * Shown only when the address has a token, which the script adds to the fields; without one
 * expiredLink takes its place. The checkbox has no name, so it is not sent. Its handler finds the
 * field as form.newPassword, and stands between double quotes, so SHOW_PASSWORD may contain none.
 * The link starts hidden and appears after any answer in JSON, a refusal too, so that an old token
 * still leaves a way on.
 */
export const resetPassword: BothPages = {
  en: {
    title: 'Choose a new password',
    body: `<form data-send="/api/auth/reset-password" data-done="Done. You can sign in with your new password.">
        <label>New password<input name="newPassword" type="password" required minlength="8" autocomplete="new-password"></label>
        <label><input type="checkbox" onclick="${SHOW_PASSWORD}">Show password</label>
        <button>Save password</button><p role="status"></p><a href="/" hidden>Sign in</a></form>`,
  },
  ar: {
    title: 'اختر كلمة مرور جديدة',
    body: `<form data-send="/api/auth/reset-password" data-done="تم. يمكنك الدخول بكلمة المرور الجديدة.">
        <label>كلمة المرور الجديدة<input dir="auto" name="newPassword" type="password" required minlength="8" autocomplete="new-password"></label>
        <label><input type="checkbox" onclick="${SHOW_PASSWORD}">إظهار كلمة المرور</label>
        <button>حفظ</button><p role="status"></p><a href="/" hidden>تسجيل الدخول</a></form>`,
  },
};

/** What a letter leads to that is too old, or was used. */
export const expiredLink: BothPages = {
  en: {
    title: 'This link has expired',
    body: '<p>For a new one choose “Forgot password?” where you sign in.</p><a href="/">Sign in</a>',
  },
  ar: {
    title: 'انتهت صلاحية الرابط',
    body: '<p>لطلب رابط جديد اختر «<bdi>Forgot password?</bdi>» عند تسجيل الدخول.</p><a href="/">تسجيل الدخول</a>',
  },
};
