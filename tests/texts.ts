import * as areas from '@/design/catalog/areas';
import { pairs } from '@/design/catalog/pairs.generated';

const TEXTS = [...Object.values(areas), pairs].flat();

/** A text of the app, in whichever language it is shown or said. */
export function shownAs(english: string) {
  const texts = [english, ...TEXTS.filter(([en]) => en === english).map(([, arabic]) => arabic)];
  return new RegExp(`^(${texts.map((text) => text.replace(/[.*+?^$()|[\]\\]/g, '\\$&')).join('|')})$`);
}
