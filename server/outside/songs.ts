/*
 * Holds a fixed list of songs and searches it. The compact rows of LINES become the objects in
 * TRACKS, which findSongs filters by way of fits, and whose ids can also be looked for in a link.
 * Genre words take part in the search alone: a track carries just the key of its genre, and GENRES
 * turns that into words when a query comes in.
 */
import { fits } from '../timeline/searchText';

/** Songs are found by their kind of music too, under its names in both languages. */
const GENRES = {
  calm: 'calm acoustic slow هادئ',
  dance: 'dance electronic party رقص حفلة',
  gulf: 'gulf khaleeji arabic خليجي عربي',
  jazz: 'jazz جاز',
  pop: 'pop بوب',
  rap: 'rap hip hop راب',
  rock: 'rock روك',
  tarab: 'tarab oud arabic طرب عود عربي',
};

/**
 * The order of the fields matters, as TRACKS takes the rows apart by position. The last one must
 * be a key of GENRES, so a row with an unknown genre does not compile, and the look-up in
 * findSongs finds words for every track.
 */
type Line = [id: string, title: string, artist: string, album: string, year: string, keyof typeof GENRES];

/**
 * The order of the rows is the order of the results within each group of findSongs. Ids have to
 * differ from one another, since a look-up by id stops at the first row that has it, and they must
 * stay whole as one segment of a path, without a slash.
 */
const LINES: Line[] = [
  ['goldenhour01', 'Golden Hour Drive', 'The Amber Lines', 'Long Way Home', '2022', 'rock'],
  ['seawindow02', 'Sea Window', 'Nadim Harbour', 'Tides', '2021', 'calm'],
  ['laylamoon03', 'يا ليل طوّل', 'فرقة النخيل', 'سهرة', '2020', 'tarab'],
  ['papermoons04', 'Paper Moons', 'Ottilie Grey', 'Small Hours', '2023', 'calm'],
  ['coffeesmoke5', 'قهوة وهيل', 'سعاد الرمال', 'مجلس', '2024', 'gulf'],
  ['neonrain0006', 'Neon Rain', 'Velvet Circuit', 'Night Bus', '2019', 'dance'],
  ['dunesong0007', 'Dune Song', 'Caravan Radio', 'Mirage', '2025', 'rock'],
  ['slowsunday08', 'Slow Sunday', 'Ottilie Grey', 'Small Hours', '2023', 'calm'],
  ['loveinpencil', 'Love in Pencil', 'Ottilie Grey', 'Small Hours', '2023', 'pop'],
  ['hellobalcony', 'Hello from the Balcony', 'Juniper Vale', 'Upstairs', '2024', 'pop'],
  ['happyaccident', 'Happy Little Detour', 'Juniper Vale', 'Upstairs', '2024', 'pop'],
  ['summerontape', 'Summer on a Spare Tape', 'The Amber Lines', 'Long Way Home', '2022', 'rock'],
  ['homebylamps', 'Home Before the Lamps', 'The Amber Lines', 'Long Way Home', '2022', 'rock'],
  ['dancelastbus', 'Dance Till the Last Bus', 'Velvet Circuit', 'Night Bus', '2019', 'dance'],
  ['heartofstatic', 'Heart Full of Static', 'Velvet Circuit', 'Night Bus', '2019', 'dance'],
  ['bluemorning1', 'Blue Morning Ferry', 'Nadim Harbour', 'Tides', '2021', 'jazz'],
  ['starsfordinner', 'Stars for Dinner', 'The Quiet Trumpets', 'Late Kitchen', '2018', 'jazz'],
  ['dreamofbread', 'A Dream of Warm Bread', 'The Quiet Trumpets', 'Late Kitchen', '2018', 'jazz'],
  ['fireinthesand', 'Fire in the Sand', 'Caravan Radio', 'Mirage', '2025', 'rock'],
  ['mycitymylife', 'My City, My Life', 'Kid Meridian', 'Ring Road', '2025', 'rap'],
  ['timeandmoney', 'Time, Tea and Money', 'Kid Meridian', 'Ring Road', '2025', 'rap'],
  ['birthdaykites', 'Birthday Kites', 'Pocket Parade', 'Confetti', '2020', 'pop'],
  ['youandmesun1', 'You, Me and the Sun', 'Pocket Parade', 'Confetti', '2020', 'pop'],
  ['sadgoodbye01', 'A Sad Goodbye, Baby', 'Marlo Finch', 'Thin Walls', '2017', 'calm'],
  ['habibialbaab', 'حبيبي عند الباب', 'سعاد الرمال', 'مجلس', '2024', 'gulf'],
  ['galbimusafer', 'قلبي مسافر بدري', 'راكان الغيم', 'دروب', '2023', 'gulf'],
  ['shougalshimal', 'شوق الشمال', 'راكان الغيم', 'دروب', '2023', 'gulf'],
  ['mataraldira1', 'مطر على الديرة', 'راكان الغيم', 'دروب', '2023', 'gulf'],
  ['qamaralsutuh', 'قمر فوق السطوح', 'فرقة النخيل', 'سهرة', '2020', 'tarab'],
  ['hubmaktoob01', 'حب مكتوب بالرصاص', 'لمى السواقي', 'رسائل', '2022', 'pop'],
  ['sabahalward1', 'صباح الورد يا جار', 'لمى السواقي', 'رسائل', '2022', 'pop'],
  ['ommiwalbayt1', 'أمي وريحة البيت', 'لمى السواقي', 'رسائل', '2022', 'calm'],
  ['eidalhara001', 'عيد وفرح في الحارة', 'أولاد الميناء', 'نهّام', '2019', 'gulf'],
  ['bahralwatan1', 'بحر الوطن', 'أولاد الميناء', 'نهّام', '2019', 'gulf'],
  ['uyoonalghurub', 'عيونك وقت الغروب', 'نديم الأوتار', 'عود وحده', '2016', 'tarab'],
  ['antawalhayat', 'أنا وأنت والحياة حلوة', 'نديم الأوتار', 'عود وحده', '2016', 'tarab'],
];

/** Made-up songs in place of a music service. */
export const TRACKS = LINES.map(([id, title, artist, album, year, genre]) => ({
  id,
  title,
  artist,
  album,
  year,
  genre,
}));

/** Songs of that title or artist come before those that only their album or genre finds. */
export function findSongs(query: string) {
  const named = TRACKS.filter(({ title, artist }) => fits(query, title, artist));
  // The same fields again and more, so a song that was found by its name can turn up here a second
  // time.
  const related = TRACKS.filter(({ title, artist, album, genre }) =>
    fits(query, title, artist, album, GENRES[genre]),
  );
  // A Set keeps the first place of whatever is added twice, which both drops the repeats and
  // leaves the named songs in front. This works by identity, as both filters hand on the very
  // objects of TRACKS; copies made in between would bring the repeats back. With "dance", for
  // example, the title finds Dance Till the Last Bus, the genre finds Neon Rain, that same song
  // and Heart Full of Static, and the result is Dance Till the Last Bus, Neon Rain, Heart Full of
  // Static.
  return [...new Set([...named, ...related])];
}
