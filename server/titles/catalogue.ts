/**
 * A small world of films, shows, games and stickers, all made up: it stands in for the outside
 * services that know the real ones. Pictures lie under `demo/pictures`, by kind and id.
 */
export interface CastMember {
  character: string;
  name: string;
}

export interface Title {
  id: string;
  title: string;
  titleAr: string;
  year: string;
  cast: CastMember[];
}

export interface Show extends Title {
  seasons: { number: number; name: string; episodes: number }[];
}

export interface Game {
  id: string;
  title: string;
  year: string;
}

const cast = (...pairs: [character: string, name: string][]): CastMember[] =>
  pairs.map(([character, name]) => ({ character, name }));

const seasons = (count: number, episodes: number) =>
  Array.from({ length: count }, (_, index) => ({ number: index + 1, name: `Season ${index + 1}`, episodes }));

export const MOVIES: Title[] = [
  {
    id: '101',
    title: 'The Last Lighthouse',
    titleAr: 'المنارة الأخيرة',
    year: '2021',
    cast: cast(['Captain Orla', 'Ines Halvard'], ['The keeper', 'Bram Oduya'], ['Pip', 'Sela Marrow']),
  },
  {
    id: '102',
    title: 'Nine Lemons',
    titleAr: 'تسع ليمونات',
    year: '2019',
    cast: cast(['Aunt Widad', 'Rima Fallou'], ['Karim', 'Zayn Dorrak']),
  },
  {
    id: '103',
    title: 'Sand Remembers',
    titleAr: 'الرمل يتذكر',
    year: '2023',
    cast: cast(['Jaber', 'Hadi Sorour'], ['Maha', 'Lamis Tarqan'], ['The guide', 'Obaid Nasrin']),
  },
  {
    id: '104',
    title: 'Orbit for Two',
    titleAr: 'مدار لاثنين',
    year: '2024',
    cast: cast(['Commander Vale', 'Tobin Esk'], ['Juno', 'Mirela Quist']),
  },
  {
    id: '105',
    title: 'A Quiet Heist',
    titleAr: 'سرقة هادئة',
    year: '2018',
    cast: cast(['Mr Moss', 'Edwin Parrish-Vo'], ['Nell', 'Cato Lindqvar']),
  },
  {
    id: '106',
    title: 'The Paper Whale',
    titleAr: 'الحوت الورقي',
    year: '2022',
    cast: cast(['Emi', 'Noa Tamsin'], ['Grandfather', 'Lorenz Abbe']),
  },
  {
    id: '107',
    title: 'Midnight Tram',
    titleAr: 'ترام منتصف الليل',
    year: '2020',
    cast: cast(['The driver', 'Salka Brandt'], ['Yara', 'Joud Kanaan']),
  },
  {
    id: '108',
    title: 'Mango Season',
    titleAr: 'موسم المانجو',
    year: '2025',
    cast: cast(['Dalal', 'Reem Othmar'], ['Fahd', 'Nawaf Dureid']),
  },
];

export const SHOWS: Show[] = [
  {
    id: '201',
    title: 'House of Kites',
    titleAr: 'بيت الطائرات الورقية',
    year: '2020',
    seasons: seasons(3, 8),
    cast: cast(['Samar', 'Dina Koubar'], ['Old Idris', 'Munir Asfahan'], ['Tessa', 'Wren Holloway-Ito']),
  },
  {
    id: '202',
    title: 'North of Nowhere',
    titleAr: 'شمال اللامكان',
    year: '2017',
    seasons: seasons(5, 10),
    cast: cast(['Sheriff Lund', 'Marit Askeland-Roe'], ['Dov', 'Pascal Wintour']),
  },
  {
    id: '203',
    title: 'The Spice Ledger',
    titleAr: 'دفتر البهارات',
    year: '2022',
    seasons: seasons(2, 9),
    cast: cast(['Abu Salem', 'Khaled Mirghan'], ['Noor', 'Hala Zubaidan']),
  },
  {
    id: '204',
    title: 'Robots at Breakfast',
    titleAr: 'روبوتات على الفطور',
    year: '2024',
    seasons: seasons(1, 12),
    cast: cast(['Toast', 'Gil Ferrant'], ['Mayor Plum', 'Odette Siraj']),
  },
  {
    id: '205',
    title: 'Harbour Nights',
    titleAr: 'ليالي الميناء',
    year: '2019',
    seasons: seasons(4, 8),
    cast: cast(['Inspector Reva', 'Anouk Destrelle'], ['Tam', 'Ilyas Corbin']),
  },
  {
    id: '206',
    title: 'Neighbours of the Moon',
    titleAr: 'جيران القمر',
    year: '2023',
    seasons: seasons(2, 6),
    cast: cast(['Salwa', 'Maysa Ghorab'], ['Dr Finch', 'Ewan Tillery']),
  },
];

export const GAMES: Game[] = [
  { id: '301', title: 'Tiny Caravans', year: '2023' },
  { id: '302', title: 'Moss & Machine', year: '2021' },
  { id: '303', title: 'Pearl Divers', year: '2024' },
  { id: '304', title: 'Skyline Sprint', year: '2020' },
  { id: '305', title: 'The Baker’s Dungeon', year: '2022' },
  { id: '306', title: 'Lanterns Adrift', year: '2025' },
];

export interface StickerArt {
  id: string;
  label: string;
  labelAr: string;
}

export interface StickerPackArt {
  id: string;
  name: string;
  nameAr: string;
  stickers: StickerArt[];
}

const sticker = (id: string, label: string, labelAr: string): StickerArt => ({ id, label, labelAr });

export const STICKER_PACKS: StickerPackArt[] = [
  {
    id: 'everyday',
    name: 'Everyday',
    nameAr: 'يومي',
    stickers: [
      sticker('coffee', 'Coffee', 'قهوة'),
      sticker('hug', 'Warm heart', 'قلب دافئ'),
      sticker('sun', 'Good morning', 'صباح الخير'),
      sticker('moon', 'Good night', 'تصبح على خير'),
      sticker('party', 'Hooray', 'يا سلام'),
      sticker('rain', 'Not my day', 'مو يومي'),
    ],
  },
  {
    id: 'desert',
    name: 'Desert friends',
    nameAr: 'أصحاب الصحراء',
    stickers: [
      sticker('camel', 'On my way', 'في الطريق'),
      sticker('cactus', 'Keep a distance', 'خلك بعيد'),
      sticker('date', 'Sweet', 'حلو'),
      sticker('fox', 'Clever', 'ذكي'),
      sticker('tent', 'Weekend', 'كشتة'),
      sticker('star', 'You shine', 'نجم'),
    ],
  },
];

export const posterPath = (id: string) => `/${id}.webp`;
export const artworkPath = (kind: 'songs' | 'books', id: string) => `/uploads/demo/${kind}/${id}.webp`;
export const stickerPath = (id: string) => `/stickers/${id}.webp`;
export const stickerCalled = (id: string) =>
  STICKER_PACKS.flatMap((pack) => pack.stickers.map((each) => ({ ...each, packId: pack.id }))).find(
    (each) => each.id === id,
  );
