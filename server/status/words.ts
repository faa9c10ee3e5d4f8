/*
 * Holds the English and Arabic words that describe the state of the server's services, and picks
 * one set by locale. The English object is the model: its inferred type becomes `Words`, which the
 * Arabic object has to match, so a text added to one language alone does not compile. The services
 * are keyed by `Service` from `./watch`, so a new one there needs words in both objects.
 */
import type { Service } from './watch';

interface ServiceWords {
  name: string;
  description: string;
  /** The title of an incident, and what it meant for members. */
  trouble: string;
  meaning: string;
}

/**
 * `satisfies` makes the compiler ask for words for each `Service`, yet leaves the inferred type as
 * it is. The texts are inferred as plain strings because there is no `as const`; with it, the
 * Arabic texts could not be assigned to `Words`.
 */
const en = {
  locale: 'en-US',
  groups: { app: 'The app', media: 'Photos and files' },
  services: {
    server: {
      name: 'Server',
      description: 'Timeline, messages, the arcade and signing in.',
      trouble: 'Zemb could not be reached',
      meaning: 'The server stopped answering.',
    },
    mail: {
      name: 'Email',
      description: 'Sign-in codes and password links.',
      trouble: 'Emails are not going out',
      meaning: 'An email could not be sent, so codes and links may not arrive.',
    },
    uploads: {
      name: 'Uploads',
      description: 'New photos, videos and voice notes.',
      trouble: 'Uploads are failing',
      meaning: 'New photos, videos and voice notes cannot be stored.',
    },
  } satisfies Record<Service, ServiceWords>,
  allWell: 'Everything is running',
  someTrouble: 'Part of Zemb is not working',
  checked: 'The server checks itself every minute.',
  ongoing: 'Ongoing',
  noticed: 'Noticed',
  resolved: 'Resolved',
  backAfter: (minutes: number) => `Working again after ${minutes} min.`,
};

export type Words = typeof en;

/**
 * The `-u-ca-gregory` ending asks `Intl` for the Gregorian calendar, where plain `ar-SA` may
 * format dates by the Islamic one.
 */
const ar: Words = {
  locale: 'ar-SA-u-ca-gregory',
  groups: { app: 'التطبيق', media: 'الصور والملفات' },
  services: {
    server: {
      name: 'الخادم',
      description: 'التايم لاين والرسائل والأركيد وتسجيل الدخول.',
      trouble: 'تعذّر الوصول إلى زمب',
      meaning: 'توقّف الخادم عن الرد.',
    },
    mail: {
      name: 'البريد',
      description: 'رموز الدخول وروابط كلمة المرور.',
      trouble: 'رسائل البريد لا تُرسل',
      meaning: 'تعذّر إرسال رسالة، وقد لا تصل الرموز والروابط.',
    },
    uploads: {
      name: 'الرفع',
      description: 'الصور والمقاطع والرسائل الصوتية الجديدة.',
      trouble: 'الرفع لا يعمل',
      meaning: 'تعذّر حفظ الصور والمقاطع والرسائل الصوتية الجديدة.',
    },
  },
  allWell: 'كل شيء يعمل',
  someTrouble: 'جزء من زمب لا يعمل',
  checked: 'يفحص الخادم نفسه كل دقيقة.',
  ongoing: 'مستمر',
  noticed: 'رُصد',
  resolved: 'تم الحل',
  backAfter: (minutes) => `عاد للعمل بعد ${minutes} د.`,
};

/**
 * Only the beginning counts, so "ar" and "ar-EG" both get Arabic. Anything else gets English,
 * including an empty string and "AR", because the comparison minds upper and lower case.
 */
export const wordsIn = (locale: string): Words => (locale.startsWith('ar') ? ar : en);
