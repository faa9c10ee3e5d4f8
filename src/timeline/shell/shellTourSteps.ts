/*
 * Holds the texts of the shell tour as plain data, in both languages, together with the name of
 * the part of the screen each step speaks about. The names are keys of TourTargets, so a target
 * renamed there fails type checking here until its step follows. No element is touched in this
 * module: a step carries just the key, and the refs themselves come from makeTourTargets.
 */
import type { Pair } from '@/design/sentence';
import type { TourTargets } from './tourTargets';

/**
 * A step without a target has nothing to light; cardPlace, when given no light, sets its card
 * about a third of the way down the window instead of beside a target. Each Pair holds English
 * first and Arabic second.
 */
export interface ShellTourStep {
  /** What the spotlight falls on. */
  target?: keyof TourTargets;
  title: Pair;
  body: Pair;
  /** For wide screens. */
  bodyWide?: Pair;
}

/**
 * The greeting and the two closing steps name no target; the five between them use each key of
 * TourTargets once. The tabs step alone has a bodyWide, since its wide text speaks of a bar.
 */
export const SHELL_TOUR_STEPS: readonly ShellTourStep[] = [
  {
    title: ['Welcome to zemb.', 'أهلًا في زمب'],
    body: ['A quick look around. Tap anywhere to go on.', 'جولة سريعة. اضغط في أي مكان للمتابعة.'],
  },
  {
    target: 'hero',
    title: ['Where you are', 'وين أنت'],
    body: [
      'Your city and its weather sit on your cover. Tap your picture for your profile.',
      'مدينتك وطقسها على غلافك. اضغط على صورتك لملفك الشخصي.',
    ],
  },
  {
    target: 'search',
    title: ['Search your timeline', 'ابحث في تايملاينك'],
    body: ['Find posts by words, people or kind of post.', 'لاقِ الثوتات بالكلمات أو الأشخاص أو نوع الثوت.'],
  },
  {
    target: 'post',
    title: ['Every moment', 'كل لحظة'],
    body: [
      'Tap a post to open it and its comments. Tap the heart to react; hold it to pick a face and see who saw it.',
      'اضغط على ثوت لتفتحه مع تعليقاته. اضغط القلب للتفاعل، وطوّل عليه لتختار وجهًا وتشوف مين شافه.',
    ],
  },
  {
    target: 'tabs',
    title: ['Getting around', 'التنقل'],
    body: [
      'Timeline, Inbox for notifications and chats (its heart turns red when something is new), and Vozez Izir for what you watch.',
      'التايملاين، والوارد للإشعارات والمحادثات (يحمرّ قلبه لما يوصلك جديد)، ومكتب المشاهدة لما تتابعه.',
    ],
    bodyWide: [
      'The bar takes you to Timeline, Inbox for notifications and chats (its heart turns red when something is new) and Vozez Izir.',
      'الشريط ياخذك للتايم لاين، والوارد للإشعارات والمحادثات (يحمرّ قلبه لما يوصلك جديد)، ومكتب المشاهدة.',
    ],
  },
  {
    target: 'create',
    title: ['Share something', 'شارك شي'],
    body: [
      'Tap + for a thought, a photo, a song, a show, a place or a voice note.',
      'اضغط + لفكرة أو صورة أو أغنية أو مسلسل أو مكان أو ملاحظة صوتية.',
    ],
  },
  {
    title: ['Moving around', 'الحركة'],
    body: [
      'Pages slide in from the side: swipe from the edge to go back. Sheets rise from the bottom: swipe them down to close. Pull the timeline down to refresh.',
      'الصفحات تدخل من الجنب: اسحب من الحافة للرجوع. النوافذ تطلع من تحت: اسحبها لتحت لتسكّرها. اسحب التايملاين لتحت للتحديث.',
    ],
  },
  {
    title: ["You're all set", 'جاهز'],
    body: ['You can take this tour again from Settings.', 'تقدر تعيد الجولة من الإعدادات.'],
  },
];
