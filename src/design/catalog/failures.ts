// What the connection, the device and the server answer when something cannot be done. They say it in English;
// `failureMessage` looks it up, with the values that stand in it.
import type { CopyLine } from './entries';

/**
 * Turns an object of English to Arabic into catalogue lines that share one view. `Object.entries`
 * keeps the written order of keys like these, and the order matters: `entriesOf` and
 * `ARABIC_BY_ENGLISH` keep the Arabic of the earlier of two lines for one text, and `failureIn`
 * tries its sentences from top to bottom. The return type on the arrow makes each result the tuple
 * [english, arabic, view]; without it TypeScript would infer `string[]`, which is not a
 * `CopyLine`. A line made under 'poofs' thus ends up with the screens ['poofs']. A text repeated
 * under a second view stays one entry, and `entriesOf` joins the views.
 */
const shownBy = (view: string, texts: Record<string, string>) =>
  Object.entries(texts).map(([english, arabic]): CopyLine => [english, arabic, view]);

/**
 * The English must stand in src or server code in the same words, between single or double quotes,
 * or failures.test.ts reports it; backticks do not count. A name in braces stays as it is there,
 * and `failureIn` turns it into a group that takes one or more characters. 'The request failed
 * (502). Please try again.' so finds its line with { status: '502' }. Values are returned under
 * the English names, so the Arabic has to use the same ones. Patterns span the whole text: the PIN
 * sentence ending in 'deleted.' does not catch the longer one that goes on with {minutes}.
 */
export const failures: readonly CopyLine[] = [
  ...shownBy('core/api', {
    "Couldn't reach Zemb. Check your connection and try again.":
      'ما قدرنا نوصل لزمب. تأكد من النت وحاول مرة ثانية.',
    'Zemb is taking too long to answer. Check your connection and try again.':
      'زمب تأخر بالرد. تأكد من النت وحاول مرة ثانية.',
    'Zemb returned an unreadable response. Please try again.':
      'وصلنا من زمب رد ما قدرنا نقرأه. حاول مرة ثانية.',
    'Download failed ({status}).': 'ما ضبط التحميل ({status}).',
    'The request failed ({status}). Please try again.': 'ما ضبط الطلب ({status}). حاول مرة ثانية.',
    'This action could not be completed.': 'ما قدرنا نكمّل.',
    'Something went wrong. Please try again.': 'صار خطأ. حاول مرة ثانية.',
    'Something went wrong on our side. Please try again in a moment.': 'صار خطأ من عندنا. حاول بعد شوي.',
    'Something in this request is missing or not right.': 'فيه شي ناقص أو غلط في الطلب.',
    'That did not work. Please try again.': 'ما ضبط. حاول مرة ثانية.',
    'This is no longer available.': 'هذا ما عاد متاح.',
    'This is not available on your account.': 'هذا مو متاح لحسابك.',
    'You are going a little fast. Wait a moment, then try again.': 'شوي شوي! انتظر لحظة وحاول مرة ثانية.',
    'That is too large to send.': 'الحجم أكبر من اللي نقدر نرسله.',
  }),
  ...shownBy('core/uploads', {
    'That file is too large.': 'الملف أكبر من المسموح.',
    'You have sent as much as a day allows. Please try again tomorrow.':
      'وصلت حد الرفع لليوم. حاول مرة ثانية بكرة.',
    'This file did not reach us. Please add it again.': 'الملف ما وصلنا. أضفه مرة ثانية.',
    'This file did not arrive whole.': 'الملف ما وصل كامل.',
    'This file could not be read.': 'ما قدرنا نقرأ الملف.',
    'This file is no longer available.': 'هذا الملف ما عاد متاح.',
    'This file is not a photo that Zemb can show.': 'هذا الملف مو صورة يقدر زمب يعرضها.',
    'This file is not a video that Zemb can play.': 'هذا الملف مو فيديو يقدر زمب يشغّله.',
    'This file is not a recording that Zemb can play.': 'هذا الملف مو تسجيل يقدر زمب يشغّله.',
    'Could not upload this photo.': 'ما قدرنا نرفع الصورة.',
    'Could not upload your video.': 'ما قدرنا نرفع الفيديو.',
    'Could not upload your recording.': 'ما قدرنا نرفع التسجيل.',
  }),
  ...shownBy('composer/send', {
    'Your account is private, so this post cannot go to everyone.':
      'حسابك خاص، فما تقدر تنشر هذا الثوت للجميع.',
    'Only members of Zemb Primes can post to them.': 'النشر لزمب برايمز لأعضائها بس.',
    'You cannot post to this audience.': 'ما تقدر تنشر لهذا الجمهور.',
    'You can tag up to 20 friends.': 'تقدر تسوي تاق لـ٢٠ صديق بالكثير.',
    'Voice notes can be up to 60 seconds long.': 'مدة الفويس ٦٠ ثانية بالكثير.',
    'Videos can be up to 60 seconds long.': 'مدة الفيديو ٦٠ ثانية بالكثير.',
    'A post holds up to 10 photos.': 'الثوت ياخذ ١٠ صور بالكثير.',
    'Name the place first.': 'اكتب اسم المكان أول.',
    'Every answer of a poll needs a text.': 'كل خيار في التصويت يبي له نص.',
    'A thread has at most {count} parts.': 'السلسلة {count} جزء بالكثير.',
    'We could not find this title. Please choose it again.': 'ما لقينا هذا العمل. اختره مرة ثانية.',
    'There is nothing in this post yet.': 'الثوت فاضي لسا.',
    'This text is too long.': 'النص أطول من المسموح.',
    'This kind of post is not available on your account right now.':
      'هذا النوع من الثوتات مو متاح لحسابك الحين.',
    'Please enter your date of birth before you post.': 'اكتب تاريخ ميلادك قبل ما تنشر.',
    'The post that this one continues is no longer there.': 'الثوت اللي تكمّله ما عاد موجود.',
  }),
  ...shownBy('post/PostScreen', {
    'This post is no longer available.': 'هذا الثوت ما عاد متاح.',
    'This photo is no longer available.': 'هذي الصورة ما عادت متاحة.',
    'This post cannot be shared.': 'ما تقدر تشارك هذا الثوت.',
    'This post cannot be edited.': 'ما تقدر تعدّل هذا الثوت.',
    'Sleep posts cannot be deleted.': 'ثوتات النوم ما تنحذف.',
    'The original is for friends, so your re-zemb can only be for friends too.':
      'الثوت الأصلي للأصدقاء، فالريزمب للأصدقاء بس.',
    'A comment cannot be empty.': 'التعليق ما يصير فاضي.',
    'There is nothing in this comment yet.': 'التعليق فاضي لسا.',
    'Comments are turned off for this post.': 'التعليقات مقفلة على هذا الثوت.',
    'Only the Zemb team answers comments here.': 'ما يرد على التعليقات هنا إلا فريق زمب.',
    'Comments can be edited for 15 minutes.': 'تقدر تعدّل التعليق خلال ١٥ دقيقة بس.',
    'This comment is no longer available.': 'هذا التعليق ما عاد متاح.',
    'This GIF is no longer available.': 'هذي الصورة المتحركة ما عادت متاحة.',
    'This sticker is no longer available.': 'هذا الستيكر ما عاد متاح.',
    'This sticker pack is no longer available.': 'باقة الستيكرز هذي ما عادت متاحة.',
  }),
  ...shownBy('profile/ProfileScreen', {
    'There is nobody by this name.': 'ما فيه أحد بهذا الاسم.',
    'There is nobody called {username}.': 'ما فيه أحد اسمه {username}.',
    'This profile is private.': 'هذا الملف خاص.',
    'A status holds up to {count} characters.': 'الحالة {count} حرف بالكثير.',
    'This profile is not available.': 'هذا الملف مو متاح.',
    'This person does not take friend requests.': 'هذا الحساب ما يستقبل طلبات صداقة.',
    'This person asks for a friend code.': 'هذا الحساب يطلب كود الصداقة.',
    'That friend code is not right.': 'كود الصداقة غلط.',
    'This friend request is no longer there.': 'طلب الصداقة ما عاد موجود.',
    'This person cannot be followed.': 'ما تقدر تتابع هذا الحساب.',
    'Your Inner Circle is for friends only.': 'دائرتك المقرّبة للأصدقاء بس.',
  }),
  ...shownBy('messages/thread/ChatScreen', {
    'This conversation is no longer available.': 'هذي المحادثة ما عادت متاحة.',
    'This conversation is blocked.': 'هذي المحادثة محظورة.',
    'You can’t message this person.': 'ما تقدر تراسل هذا الحساب.',
    'A group needs at least two friends.': 'المجموعة يبي لها صديقين على الأقل.',
    'Only your friends can be added to a group.': 'ما تقدر تضيف للمجموعة إلا أصدقاءك.',
    'A group has up to {count} people.': 'المجموعة {count} شخص بالكثير.',
    '{name} can’t get encrypted messages before opening Zemb. Try again after that.':
      'ما توصل {name} رسائل مشفّرة قبل فتح زمب. حاول مرة ثانية بعدها.',
    'A group’s name has 1 to 80 characters.': 'اسم المجموعة من حرف لين ٨٠ حرف.',
    'This message was unsent.': 'تم سحب هذي الرسالة.',
    'This message is no longer available.': 'هذي الرسالة ما عادت متاحة.',
    'This message can no longer be edited.': 'ما عاد تقدر تعدّل هذي الرسالة.',
    'This message is too long.': 'الرسالة أطول من المسموح.',
    'This message could not be sent. Please try again.': 'ما انرسلت الرسالة. حاول مرة ثانية.',
  }),
  ...shownBy('messages/pin', {
    'A Message PIN has 4 to 6 digits.': 'رمز الرسائل من ٤ إلى ٦ أرقام.',
    'That PIN is not right. {left} tries left before your backup is deleted.':
      'الرمز غلط. المحاولات الباقية قبل حذف نسخة رسائلك: {left}.',
    'That PIN is not right. {left} tries left before your backup is deleted. Try again in {minutes} minutes.':
      'الرمز غلط. المحاولات الباقية قبل حذف نسخة رسائلك: {left}. حاول بعد {minutes} دقيقة.',
    'That PIN is not right. 1 try left before your backup is deleted. Try again in {minutes} minutes.':
      'الرمز غلط. باقي لك محاولة وحدة قبل حذف نسخة رسائلك. حاول بعد {minutes} دقيقة.',
    'Too many wrong tries. Try again in {minutes} minutes.':
      'كثرت المحاولات الغلط. حاول مرة ثانية بعد {minutes} د.',
    'Too many wrong tries. Try again in 1 minute.': 'كثرت المحاولات الغلط. حاول مرة ثانية بعد دقيقة.',
    'Enter your Message PIN to use messages on this device.':
      'اكتب رمز الرسائل عشان تستخدم الرسائل على هذا الجهاز.',
    'That was the tenth wrong PIN. Your message backup has been deleted. Devices that are already unlocked can still read your messages.':
      'هذا عاشر رمز غلط، فانحذفت نسخة رسائلك. الأجهزة المفتوحة من قبل تبقى تقرأ رسائلك.',
    'Too many devices can read your messages. Remove one of them first.':
      'الأجهزة اللي تقرأ رسائلك كثيرة. شيل واحد منها أول.',
    'Sign out and in again to use messages on this device.':
      'سجّل خروجك وادخل من جديد عشان تستخدم الرسائل على هذا الجهاز.',
    'This device is too new to remove your other devices.':
      'هذا الجهاز جديد، وما يقدر يشيل أجهزتك الثانية لسا.',
    'The message keys have just changed. Please try again.': 'مفاتيح الرسائل توّها تغيّرت. حاول مرة ثانية.',
  }),
  ...shownBy('poofs', {
    'This Poof has vanished.': 'اختفى هذا البوف.',
    'You can have {count} Poofs a day. Delete one, or wait until one vanishes.':
      'وصلت حد البوفات اليومي ({count}). احذف واحد، أو انتظر لين يختفي واحد.',
    'Pick at least one friend for this Poof.': 'اختر صديق واحد على الأقل لهذا البوف.',
    'These replies are private.': 'هذي الردود خاصة.',
    'This Poof can take no more replies.': 'هذا البوف ما عاد يستقبل ردود.',
  }),
  ...shownBy('android/arcade/table', {
    'This game is not available right now.': 'هذي اللعبة مو متاحة الحين.',
    'You have already checked in today.': 'سجّلت حضورك اليوم من قبل.',
    'You have already claimed this today.': 'استلمت هذي اليوم من قبل.',
    'This challenge is not complete yet.': 'هذا التحدي ما اكتمل لسا.',
    'This game needs {count} players.': 'هذي اللعبة يبي لها {count} لاعبين.',
    'This table costs {fee} coins, and you have {balance}.': 'رسوم الطاولة {fee} كوين، ورصيدك {balance}.',
    '{name} does not have enough coins.': 'رصيد {name} ما يكفي.',
    'Close one of your open tables first.': 'سكّر وحدة من طاولاتك المفتوحة أول.',
    'This table is closed, or its code is not right.': 'الطاولة مسكّرة، أو كودها غلط.',
    'This table is full.': 'الطاولة مليانة.',
    'You cannot join this table.': 'ما تقدر تدخل هذي الطاولة.',
    'Join this table first.': 'ادخل الطاولة أول.',
    'That seat is not free.': 'هذا المقعد مو فاضي.',
    'Only the host can do that.': 'هذي لمضيف الطاولة بس.',
    'This match has already started.': 'المباراة بدأت خلاص.',
    'This match has not started yet.': 'المباراة ما بدأت لسا.',
    'This match is over.': 'خلصت المباراة.',
    'This table was closed.': 'الطاولة تسكّرت.',
    'This match is for the people at the table.': 'هذي المباراة للي على الطاولة بس.',
    'You have left this match.': 'أنت طلعت من هذي المباراة.',
    'The table has moved on. Have another look.': 'تغيّر الوضع على الطاولة. شوفها مرة ثانية.',
    'That message is too long.': 'الرسالة أطول من المسموح.',
    'This channel is closed.': 'هذي القناة مسكّرة.',
    'That whisper has ended.': 'خلص الهمس.',
    'You have whispered enough for today.': 'خلص همسك لليوم.',
    'This chat is for the people at the table.': 'هذي السوالف للي على الطاولة بس.',
    'You are out, so you can only read until the match ends.':
      'طلعت من اللعبة، فتقدر تقرأ بس لين تخلص المباراة.',
  }),
  ...shownBy('settings', {
    'Your current password is not right.': 'كلمة المرور الحالية غلط.',
    'Use at least 8 characters for your password.': 'كلمة المرور لازم تكون ٨ أحرف على الأقل.',
    'That is not an email address.': 'هذا مو عنوان بريد.',
    'There is already an account with that email address.': 'فيه حساب بهذا البريد من قبل.',
    'This address looks mistyped. Correct it, or choose to use it exactly as entered.':
      'شكل العنوان فيه غلط. صحّحه، أو اختر تستخدمه مثل ما كتبته.',
    'That code is not right. Check it or ask for a new one.': 'الرمز غلط. تأكد منه أو اطلب رمز جديد.',
    'That code has expired. Please ask for a new one.': 'انتهت صلاحية الرمز. اطلب رمز جديد.',
    'Too many tries. Please ask for a new code.': 'المحاولات كثرت. اطلب رمز جديد.',
    'Too many tries. Please wait a minute.': 'المحاولات كثرت. انتظر دقيقة.',
    'Too many tries. Please wait an hour.': 'المحاولات كثرت. انتظر ساعة.',
    'You have written to us often today. Please try again tomorrow.':
      'كتبت لنا كثير اليوم. حاول مرة ثانية بكرة.',
    'Use {minimum}–24 lowercase letters, numbers, or _.':
      'من {minimum} إلى 24 من الحروف الإنجليزية الصغيرة أو الأرقام أو _.',
    'Zemb is for people aged {age} and over.': 'زمب لمن عمرهم {age} وفوق.',
    'You have {count} suggestions waiting. Withdraw one to send another.':
      'عندك {count} اقتراحات تنتظر. اسحب واحد عشان ترسل غيره.',
    'That username is taken. Please choose another.': 'اسم المستخدم مأخوذ. اختر غيره.',
    'This is your username already.': 'هذا اسم المستخدم حقك أصلًا.',
    'You cannot change your username again yet.': 'ما تقدر تغيّر اسم المستخدم مرة ثانية لسا.',
    'Enter the whole phone number.': 'اكتب رقم الجوال كامل.',
    'Enter your date of birth.': 'اكتب تاريخ ميلادك.',
    'A display name can have up to {most} characters.': 'اسم العرض {most} حرف بالكثير.',
    'A bio can have up to {most} characters.': 'النبذة {most} حرف بالكثير.',
    'A flair can have up to {most} characters.': 'اللقب {most} حرف بالكثير.',
    'A character can have up to {most} characters.': 'اسم الشخصية {most} حرف بالكثير.',
    'A title can have up to {most} characters.': 'اسم العمل {most} حرف بالكثير.',
    'A city can have up to {most} characters.': 'اسم المدينة {most} حرف بالكثير.',
    'A place can have up to {most} characters.': 'اسم المكان {most} حرف بالكثير.',
    'Write the color as # and six characters, 0–9 or A–F, like #F14430.':
      'اكتب اللون بعلامة # وست خانات، مثل \u200e#F14430.',
    'We could not find a city near you.': 'ما لقينا مدينة قريبة منك.',
    'Tell us what went wrong.': 'قل لنا وش المشكلة.',
    'This report is too long.': 'البلاغ أطول من المسموح.',
    'This suggestion is no longer waiting.': 'هذا الاقتراح ما عاد ينتظر المراجعة.',
    'Your application is already with us.': 'طلبك عندنا من قبل.',
    'You have no application waiting.': 'ما عندك طلب ينتظر.',
    'There is no oath waiting for you.': 'ما فيه قسم ينتظرك.',
    'This conversation is not available.': 'هذي المحادثة مو متاحة.',
    'This account already has a Message PIN.': 'هذا الحساب له رمز رسائل من قبل.',
  }),
  ...shownBy('watching', {
    'We could not find this title.': 'ما لقينا هذا العمل.',
    'We could not find this season.': 'ما لقينا هذا الموسم.',
    'We could not find this episode.': 'ما لقينا هذي الحلقة.',
    'This title is not out yet.': 'هذا العمل ما نزل لسا.',
    'Finish this title before you watch it again.': 'خلّص مشاهدته قبل ما تعيده.',
  }),
];
