import type { PostCardData } from '@/messages/state/records';
import { clock, HOUR, SECOND } from '../../base/clock';
import { TRACKS } from '../../outside/songs';
import { stickerPath } from '../../stickers/packs';
import type { Conversation, Line } from './script';

const DAY_IN_MINUTES = 24 * 60;
const CORNICHE = { lat: 21.6003, lon: 39.1075 };
const CAMP = { lat: 25.2854, lon: 46.6231 };

const says = (by: string, body: string, more?: Partial<Line>): Line => ({ by, body, ...more });
const reacts = (by: string, body: string, answers = 1): Line => ({ by, kind: 'reaction', body, answers });
const photo = (by: string, scene: string): Line => ({ by, kind: 'photo', file: `posts/${scene}.webp` });
const voice = (by: string): Line => ({ by, kind: 'voice', file: 'clips/hum.m4a', data: { duration: 6 } });
const sticker = (by: string, id: string): Line => ({ by, kind: 'sticker', stickerUrl: stickerPath(id) });
const ping = (by: string, kind: string, body = ''): Line => ({ by, kind, body });
const place = (by: string, at: typeof CAMP): Line => ({
  by,
  kind: 'location',
  body: 'Location',
  data: { ...at, name: 'Location' },
});

function song(by: string, trackId: string): Line {
  const { title, artist } = TRACKS.find(({ id }) => id === trackId)!;
  return { by, kind: 'music', body: title, data: { title, artist, trackId } };
}

function liveLocation(by: string, at: typeof CAMP): Line[] {
  return [
    {
      by,
      kind: 'live_location',
      body: 'Live location',
      data: { ...at, until: (clock.now() + HOUR) / SECOND },
    },
    {
      by,
      kind: 'live_update',
      body: 'Location update',
      data: { lat: at.lat + 0.002, lon: at.lon },
      answers: 1,
    },
  ];
}

/** What the demo's people have written to each other. `card` is a post that is passed on, `tableId` a table with free seats. */
export const demoConversations = (card: PostCardData, tableId: string): Conversation[] => [
  {
    members: ['sami_waves', 'layla_n'],
    ago: 4,
    unread: { layla_n: 2 },
    lines: [
      says('sami_waves', 'The sea is flat as glass this morning. You’d have loved it.'),
      photo('sami_waves', 'sea'),
      reacts('layla_n', '❤️'),
      says('layla_n', 'Stop it, I’m in a meeting room without a window 😭'),
      says('sami_waves', 'Come for the weekend. Thursday, the 6:40 train. I’ll pick you up.', {
        pinned: true,
      }),
      says('layla_n', 'Booked! Carriage 4', { answers: 1, after: 25, edited: true }),
      sticker('sami_waves', 'party'),
      song('layla_n', 'seawindow02'),
      says('layla_n', 'For the drive.'),
      { ...voice('sami_waves'), after: DAY_IN_MINUTES },
      reacts('layla_n', '😂'),
      { by: 'layla_n', kind: 'post', body: `↻ ${card.name}: ${card.text.slice(0, 280)}`, data: card },
      says('layla_n', 'Where do we meet?', { after: 40 }),
      place('sami_waves', CORNICHE),
      says('sami_waves', 'By the blue kiosk. I’m bringing the coffee ☕'),
    ],
  },
  {
    members: ['omar_dunes', 'layla_n', 'sami_waves', 'noura_k', 'tariq_b', 'maya_rose'],
    name: 'Friday camp ⛺',
    ago: 35,
    unread: { layla_n: 3, noura_k: 1, maya_rose: 4 },
    lines: [
      says('omar_dunes', 'Same dune as last year. We leave at three, before the light goes.', {
        pinned: true,
      }),
      photo('omar_dunes', 'camp'),
      reacts('maya_rose', '😮'),
      reacts('noura_k', '❤️', 2),
      says('tariq_b', 'الحطب والقهوة عليّ', { after: 12 }),
      says('maya_rose', 'I’ll bring the telescope. Who has room in the car?'),
      says('sami_waves', 'Two seats left with me', { answers: 1 }),
      ping('layla_n', 'checkmark'),
      ...liveLocation('omar_dunes', CAMP),
      sticker('noura_k', 'camel'),
      says('tariq_b', 'لا تنسون الجاكيتات، الليل بارد 🥶'),
    ],
  },
  {
    members: ['noura_k', 'layla_n'],
    ago: 190,
    unread: { noura_k: 1 },
    lines: [
      says('noura_k', 'صباح الخير يا ليلى، فاضية اليوم العصر؟'),
      says('layla_n', 'صباح النور! بعد الخمس أكيد'),
      photo('noura_k', 'coffee'),
      says('noura_k', 'لقيت مقهى جديد، قهوتهم تجنن'),
      reacts('layla_n', '👍'),
      song('noura_k', 'coffeesmoke5'),
      says('layla_n', 'خلاص، أشوفك هناك 🌸', { after: 8 }),
    ],
  },
  {
    members: ['hind_s', 'noura_k'],
    ago: 20,
    unread: { noura_k: 2 },
    lines: [
      photo('hind_s', 'mountains'),
      says('hind_s', 'الضباب نزل على أبها اليوم'),
      says('noura_k', 'يا حظك! عندنا غبار من الصبح', { answers: 1 }),
      sticker('noura_k', 'cactus'),
      voice('hind_s'),
      says('hind_s', 'تعالي الإجازة الجاية، الغرفة جاهزة'),
    ],
  },
  {
    members: ['tariq_b', 'yousef_q'],
    ago: 300,
    lines: [
      ping('tariq_b', 'nudge'),
      says('yousef_q', 'هلا، كنت أسوق'),
      ping('tariq_b', 'money', '85'),
      says('tariq_b', 'حق عشا أمس 😄'),
      ping('yousef_q', 'yes'),
      ping('yousef_q', 'call', 'بعد المغرب'),
    ],
  },
  {
    members: ['maya_rose', 'layla_n'],
    ago: DAY_IN_MINUTES + 90,
    lines: [
      says('maya_rose', 'He has decided that my keyboard is his bed.'),
      photo('maya_rose', 'cat'),
      { ...photo('layla_n', 'sea'), forwarded: true, after: 30 },
      says('layla_n', 'Swap lives with Sami?'),
      ping('maya_rose', 'no'),
      says('maya_rose', `Join my table!\nzemb://arcade/room/${tableId}`),
      sticker('layla_n', 'moon'),
    ],
  },
  {
    members: ['clara_mint', 'jonas_reed'],
    ago: 3 * DAY_IN_MINUTES,
    lines: [
      says('clara_mint', 'Day nine of rain. Send help, or a record.'),
      song('jonas_reed', 'neonrain0006'),
      ping('clara_mint', 'checkmark'),
    ],
  },
  // These are no friends yet, so each arrives as a request.
  {
    members: ['clara_mint', 'yousef_q'],
    ago: 75,
    lines: [
      says('clara_mint', 'Hello Yousef! Maya says you know the best bookshop in Kuwait. I’m there in March.'),
    ],
  },
  {
    members: ['zemb_house', 'layla_n'],
    ago: 2 * DAY_IN_MINUTES,
    lines: [says('zemb_house', 'Hello Layla! May we show your photo of the sea on our page this week?')],
  },
];
