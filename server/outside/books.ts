/**
 * Holds a small fixed catalogue, written as compact tuples and turned into objects with named
 * fields. The `id` has to be unique, for the book routes take the first match, and it also names
 * the cover: `slowrivers1` has its picture at `/uploads/demo/books/slowrivers1.webp`. A new line
 * therefore needs a picture of that name as well. Search looks at `title` and `authors`, so the
 * words in a title decide what finds the book.
 */
const LINES: [id: string, title: string, authors: string, year: number, pages: number][] = [
  ['lampmaker1', 'The Lamp Maker’s Daughter', 'Isolde Marchetti-Bey', 2018, 312],
  ['cityofwells', 'مدينة الآبار', 'عامر الدليمان', 2021, 264],
  ['slowrivers1', 'Slow Rivers', 'Tomas Wrenfield', 2015, 198],
  ['coldkitchen', 'The Cold Kitchen', 'Amparo Lisle', 2023, 340],
  ['lovelowtide', 'Love at Low Tide: A Novel', 'Amparo Lisle', 2020, 288],
  ['historysalt', 'A Short History of Doors', 'Tomas Wrenfield', 2019, 402],
  ['nighttrain1', 'The Night Porter’s Secret', 'Edda Thornquill', 2022, 356],
  ['murdermaps1', 'Murder in the Map Room', 'Edda Thornquill', 2024, 330],
  ['smallhabits', 'Small Habits for a Long Life', 'Corin Abelard-Shah', 2021, 220],
  ['dragonpost1', 'The Dragon King’s Postman', 'Wynn Halloway-Oke', 2017, 512],
  ['magicschool', 'A School for Minor Magic', 'Wynn Halloway-Oke', 2019, 448],
  ['timeinspace', 'Time, Space and Other Science', 'Ilse Okonkwo-Brandt', 2016, 276],
  ['warofbees01', 'The War and Peace of Bees', 'Ilse Okonkwo-Brandt', 2025, 240],
  ['moneymind01', 'Money and the Restless Mind', 'Corin Abelard-Shah', 2023, 204],
  ['littlehouse', 'The Little World Next Door', 'Isolde Marchetti-Bey', 2012, 164],
  ['artofpoems1', 'The Art of the Pocket Poem', 'Marlo Finch', 2014, 128],
  ['hubbalmina1', 'حب في الميناء: رواية', 'هيفاء السنابل', 2020, 296],
  ['tarikhabwab', 'تاريخ القوافل المنسية', 'عامر الدليمان', 2017, 420],
  ['laylalqamar', 'ليل بلا قمر: قصص قصيرة', 'هيفاء السنابل', 2023, 148],
  ['diwanalmatar', 'ديوان الغيم: شعر', 'بدر الرواسي', 2015, 112],
  ['adatsaghira', 'عادات صغيرة لحياة أهدأ', 'منيرة الشراع', 2022, 208],
  ['sirralbayt1', 'سر البيت الأزرق', 'منيرة الشراع', 2024, 332],
  ['rihlatbahr1', 'رحلة إلى آخر البحر', 'بدر الرواسي', 2019, 254],
  ['kitabalnujum', 'كتاب النجوم: علم وفن', 'ليث المرصدي', 2018, 310],
];

/** Made-up books in place of a book service. */
export const BOOKS = LINES.map(([id, title, authors, year, pages]) => ({ id, title, authors, year, pages }));

/**
 * Taken from the list itself, so a field added to the objects above is part of the type without a
 * second declaration.
 */
export type Book = (typeof BOOKS)[number];
