import type { GifResult } from '@/media/stickers/stickerTypes';
import { fits } from '../timeline/searchText';

/** A dozen GIFs, each with the words by which people would look for one like it. */
const GIFS: [id: string, title: string, words: string][] = [
  [
    'party',
    'Hooray party',
    'congrats congratulations birthday happy dance yay yes win celebrate مبروك حفلة فرح رقص عيد ميلاد',
  ],
  ['hug', 'Hug love heart', 'thanks thank you miss kiss cute حب قلب حضن شكرا أحبك اشتقت'],
  ['coffee', 'Coffee morning', 'tea break work monday wait قهوة شاي صباح دوام'],
  ['fox', 'Clever fox', 'smart funny lol laugh wink cat dog animal ذكي ثعلب ضحك هههه قطة'],
  ['rain', 'Sad rain cloud', 'cry sorry bad oops حزين حزن مطر بكاء آسف زعلان'],
  ['moon', 'Good night moon', 'sleep tired bye dream ليل قمر نوم تعبان تصبح على خير رمضان'],
  ['sun', 'Good morning sun', 'hello hi happy smile summer صباح الخير شمس هلا مرحبا سلام سعيد'],
  ['camel', 'On my way', 'coming late travel go run في الطريق جاي جمل سفر يلا'],
  ['cactus', 'Keep a distance', 'no nope angry stop ouch لا معصب صبار خلك بعيد'],
  ['date', 'Sweet date', 'food hungry yum eat حلو تمر أكل جوعان'],
  ['tent', 'Weekend camp', 'friday holiday relax chill كشتة خيمة إجازة ويكند خميس'],
  ['star', 'You shine', 'wow great cool ok thumbs up bravo clap نجم كفو واو رائع تمام ممتاز'],
];

/** The path of one of these GIFs, under whichever name the app reached us. Any other host would learn who looks. */
export function ownGif(address: string): string | undefined {
  const path = URL.canParse(address) ? new URL(address).pathname : undefined;
  return GIFS.some(([id]) => path === `/gifs/${id}.gif`) ? path : undefined;
}

export const findGifs = (query: string, origin: string): GifResult[] =>
  GIFS.filter(([, title, words]) => fits(query, title, words)).map(([id, title]) => {
    const address = `${origin}/gifs/${id}.gif`;
    return { id, title, previewURL: address, originalURL: address };
  });
