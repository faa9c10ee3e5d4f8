/** What nobody would write by hand for 120 titles: casts, episodes and services, drawn by lot from the title's id. */

import type { Random } from '@/core/random';
import { DAY, utcDay } from '@/core/time/dates';
import type { CastMember } from '@/watching/title/titleDocument';
import { between, oneOf } from '../chance';
import type { Episode, Provider, Title } from '../title';

/**
 * The split also takes the white space around a comma, so a list may run over several lines.
 */
const list = (words: string) => words.split(/\s*,\s*/);

/**
 * Both languages have the same keys, so the code below never asks which one it has. Names and
 * stories are functions because the order of the words differs. A list of names may hold at most
 * 20, the factor in the ids of `castOf`.
 */
const WORDS = {
  en: {
    women: list(
      'Ines, Sela, Mirela, Noa, Salka, Wren, Marit, Odette, Anouk, Rima, Lamis, Dina, Hala, Tove, Imara',
    ),
    men: list(
      'Bram, Tobin, Edwin, Lorenz, Pascal, Gil, Ilyas, Ewan, Zayn, Hadi, Munir, Cato, Joren, Teo, Obaid',
    ),
    families:
      list(`Halvard, Oduya, Marrow, Fallou, Dorrak, Tarqan, Esk, Quist, Lindqvar, Tamsin, Abbe, Koubar,
      Asfahan, Ferrant, Siraj, Destrelle, Ghorab, Tillery, Othmar, Vellacourt`),
    things:
      list(`Key, Letter, Stranger, Promise, Map, Debt, Storm, Guest, Photograph, Bargain, Signal, Recipe,
      Rumour, Witness, Ladder, Suitcase, Apology`),
    kinds: list(
      'Second, Missing, Borrowed, Last, Wrong, Quiet, Unopened, Long, Perfect, Other, Midnight, Honest, Spare',
    ),
    name: (thing: string, kind: string) => `The ${kind} ${thing}`,
    deeds:
      list(`keeps a secret for one day too long, gets an offer that is too good, follows a hunch out of town,
      is left in charge, finds what everybody had stopped looking for, makes a promise in a hurry`),
    turns:
      list(`has to choose a side, starts asking questions, pays an old debt, tells the truth at the worst moment,
      waits for a call, has a plan of sorts`),
    story: (one: string, deed: string, other: string, turn: string) =>
      `${one} ${deed}, while ${other} ${turn}.`,
  },
  ar: {
    women: list('ريما, لميس, هالة, ميساء, دلال, جود, سلوى, وداد, غادة, أمل, شهد, لولوة'),
    men: list('هادي, منير, نواف, زين, عبيد, جابر, إدريس, فهد, كريم, سالم, راشد, مازن'),
    families: list('الدرّاق, الطرقان, المرغان, الزبيدان, السرّاج, الكوبار, العثمار, الفلّاح, النسرين, الغُراب'),
    things: list(
      'المفتاح, الوعد, الضيف, الدَّين, الخبر, الموعد, الصندوق, الشاهد, الطريق, الاعتذار, الرهان, السر, الباب, الجواب, القرار, الدرس, العشاء',
    ),
    kinds: list(
      'الأخير, الضائع, الثاني, القديم, المؤجل, الغريب, الكبير, الأول, المنسي, الصعب, الجديد, الصغير, المنتظر',
    ),
    name: (thing: string, kind: string) => `${thing} ${kind}`,
    deeds: list('خبر لا يحتمل التأجيل, عرض يصعب رفضه, سر أثقل مما يبدو, ضيف من الماضي'),
    turns: list('خطة أخرى, سؤال بلا جواب, حساب قديم, رأي مختلف تماماً'),
    story: (one: string, deed: string, other: string, turn: string) =>
      `في انتظار ${one} ${deed}، وعند ${other} ${turn}.`,
  },
};
export type Language = keyof typeof WORDS;

/** Characters that people in the demo quote. */
const KNOWN_CHARACTERS: Record<string, string[]> = {
  101: ['Captain Orla', 'The keeper', 'Pip'],
  102: ['Aunt Widad', 'Karim'],
  201: ['Samar', 'Old Idris', 'Tessa'],
  205: ['Inspector Reva', 'Tam'],
};

/** Women and men take turns, and an actor has the same face in every title. */
export function castOf(titleId: string, language: Language, random: Random): CastMember[] {
  const { women, men, families } = WORDS[language];
  const start = between(0, 100, random);
  return Array.from({ length: between(4, 7, random) }, (_, place) => {
    const names = place % 2 ? men : women;
    // Places count on from a common start, so with at most 7 places and 12 or more names nobody's
    // given name comes twice among the women or the men of a cast.
    const given = (start + place) % names.length;
    const family = between(0, families.length - 1, random);
    // Packs language, given name, family and list into one number. An English actor with given
    // name 3 and family 7 in place 1 gets (3 * 20 + 7) * 2 + 1 = 135. Arabic ids start at 800,
    // above the highest English one, 599. The last bit tells men from women, and `strangerNumber`
    // reads it back to draw a fitting face.
    const id = ((Number(language === 'ar') * 20 + given) * 20 + family) * 2 + (place % 2);
    return {
      id,
      name: `${names[given]} ${families[family]}`,
      character: KNOWN_CHARACTERS[titleId]?.[place] ?? names[(given + 5) % names.length],
      profilePath: `/actor-${id}.webp`,
    };
  });
}

/**
 * The starts are moments in milliseconds, one for each season, and `length` is the number of
 * episodes that every season has.
 */
export interface Run {
  /** When each season begins; its episodes follow week by week. */
  starts: number[];
  length: number;
}

export function episodesOf(
  show: Pick<Title, 'id' | 'cast' | 'runtime' | 'rating'>,
  { starts, length }: Run,
  language: Language,
  random: Random,
): Episode[] {
  const { things, kinds, name, deeds, turns, story } = WORDS[language];
  const characters = show.cast.map(({ character = '' }) => character);
  const shift = between(0, 200, random);
  return starts.flatMap((start, seasonIndex) =>
    Array.from({ length }, (_, index) => {
      // Season 2, episode 3 becomes 203. This holds for up to 99 episodes a season; the hundredth
      // of season 1 would be 200, next to 201 for the first of season 2.
      const id = (seasonIndex + 1) * 100 + index + 1;
      // The two lists have no common divisor in their lengths, so a show has 221 of them before one comes back.
      const turn = shift + seasonIndex * length + index;
      // Two neighbours in the cast, moving on by one with each episode and starting over at the
      // end. The cast must not be empty, or both are undefined; `castOf` gives at least four.
      const [one, other] = [turn, turn + 1].map((place) => characters[place % characters.length]);
      // The draws for deed, turn, runtime and rating follow in this order for each episode. The
      // rating is counted in tenths to stay at one decimal: 7.8 with a draw of 3 becomes 81 / 10 =
      // 8.1.
      return {
        id,
        season: seasonIndex + 1,
        number: index + 1,
        name: name(things[turn % things.length], kinds[turn % kinds.length]),
        overview: story(one, oneOf(deeds, random), other, oneOf(turns, random)),
        airDate: utcDay(start + index * 7 * DAY),
        runtime: show.runtime + between(-2, 4, random),
        rating: Math.round(show.rating * 10 + between(-6, 6, random)) / 10,
        stillPath: `/${show.id}-${id}.webp`,
      };
    }),
  );
}

/** Keys begin with "p", by which the app knows a service that it cannot name. */
const service = (number: number, name: string): Provider => ({
  key: `p${number}`,
  name,
  logoPath: `/service-${number}.webp`,
});

const PAID = [service(0, 'Lumo'), service(1, 'Sahra+'), service(2, 'Reelbox'), service(3, 'Marsa')];
/**
 * The numbers 0 to 4 are also the places in `LOGOS`, so the order there has to match. The provider
 * with key p5 has no logo and carries no path.
 */
const FREE = [service(4, 'Openair'), { key: 'p5', name: 'Town TV' }];
const COUNTRIES = ['SA', 'AE', 'KW', 'OM', 'EG', 'GB', 'US', 'DE'];

export function offersOf(random: Random): Title['offers'] {
  // Each provider gets a draw of its own, so a country may end up with all of them or with none.
  const some = (providers: Provider[], share: number) => providers.filter(() => random() < share);
  // A country without any offer is left out, so readers must expect a missing key. That happens in
  // about one case in nine: 0.65 four times and 0.8 twice multiply to 0.11.
  return Object.fromEntries(
    COUNTRIES.map(
      (country) => [country, { stream: some(PAID, 0.35), free: some(FREE, 0.2) }] as const,
    ).filter(([, { stream, free }]) => stream.length + free.length > 0),
  );
}
