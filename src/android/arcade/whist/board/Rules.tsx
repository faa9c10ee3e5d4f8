/*
 * Keeps the rules text of the game in both languages and hands it to the shared rules dialog. The
 * text is fixed data and is not derived from the code that scores or bids, so a change to a rule
 * has to be made here as well.
 */
import { RulesDialog } from '../../guide/RulesDialog';
import type { RulesSection } from '../../guide/tableRules';
import { useArcadeCopy } from '../../ui';

/**
 * Each section is a list of pairs, English first and Arabic second; the first pair is the heading
 * and the others are its paragraphs. Numbers are written out in both languages, the Arabic ones in
 * Arabic digits, so both halves of a pair change together. By this text nine tricks in Classic
 * score 9 - 6 = 3, a No Trump contract made with nine scores 3 + 1 = 4, and a set bid of 9 gives
 * the defenders 3. The bid order repeats WHIST_BID_SUITS.
 */
const SECTIONS: RulesSection[] = [
  [
    ['The table', 'الطاولة'],
    [
      'Four players in two fixed partnerships, with partners sitting opposite.',
      'أربعة لاعبين في فريقين ثابتين، وكل واحد خويّه قدامه.',
    ],
    [
      'Everyone gets 13 of the 52 cards. Play runs clockwise, and the deal rotates every hand.',
      'لكل لاعب ١٣ ورقة من ٥٢. الدور يمشي مع عقارب الساعة، والتوزيع يدور كل جولة.',
    ],
  ],
  [
    ['Tricks', 'الأكلات'],
    [
      'Follow the led suit if you can. If you can’t, play any card.',
      'العب من نفس النوع النازل إذا عندك، وإلا العب أي ورقة.',
    ],
    [
      'The highest trump wins the trick; without one, the highest card of the led suit.',
      'الأكلة لأكبر حكم، وإذا ما نزل حكم فلأكبر ورقة من النوع النازل.',
    ],
    [
      'The winner leads next. A side’s first six tricks are its book.',
      'اللي ياخذ الأكلة يبدأ اللي بعدها. أول ست أكلات للفريق هي الأساس.',
    ],
  ],
  [
    ['Classic · to 7', 'كلاسيك · لين ٧'],
    [
      'The dealer’s last card is turned up, and its suit is trump.',
      'آخر ورقة للموزّع تنكشف، ونوعها هو الحكم.',
    ],
    [
      'Each trick past the book scores 1. All 13 is a Grand Slam, worth 7.',
      'كل أكلة فوق الأساس بنقطة. والـ١٣ كلها جراند سلام بسبع نقاط.',
    ],
    [
      'Honors (A K Q J of trump) are shown in the recap, and not scored.',
      'الأوراق الكبيرة من الحكم (A K Q J) تطلع بالملخص وما تنحسب.',
    ],
  ],
  [
    ['Bid · to 10', 'مزايدة · لين ١٠'],
    [
      'There is one round of bidding, from the dealer’s left: pass, or bid 7 to 13 tricks.',
      'المزايدة دورة وحدة تبدأ من يسار الموزّع: قول باس أو زايد من ٧ إلى ١٣ أكلة.',
    ],
    [
      'Each bid must be higher: more tricks, or as many in the order clubs, diamonds, hearts, spades, No Trump.',
      'كل مزايدة لازم تكون أعلى: أكلات أكثر، أو نفس العدد بالترتيب شيريا، ديمن، هاص، سبيت، بدون حكم.',
    ],
    [
      'The winning bidder leads. A made contract scores the tricks over six, plus 1 in No Trump.',
      'صاحب أعلى مزايدة يبدأ. إذا تحقق العقد تنحسب الأكلات اللي فوق الست، ومعها نقطة زيادة لو كان بدون حكم.',
    ],
    [
      'A set contract gives the defenders the bid minus six.',
      'وإذا انكسر العقد ياخذ الخصم رقم المزايدة ناقص ستة.',
    ],
    ['If all four pass, the hand is played as Classic.', 'إذا الأربعة قالوا باس تنلعب الجولة كلاسيك.'],
  ],
  [
    ['Conventions', 'عادات اللعب'],
    [
      'Lead the top of touching honors, or the fourth highest of your longest side suit.',
      'ابدأ بأعلى ورقة من كبارك المتتالية، أو برابع أكبر ورقة من أطول نوع عندك غير الحكم.',
    ],
    ['Second hand plays low, third hand plays high.', 'الثاني يلعب صغير، والثالث يلعب كبير.'],
    ['Don’t overtake your partner’s winning trick without a reason.', 'لا تاكل على خويّك بدون سبب.'],
  ],
];

/**
 * The sections go on with both languages in them; only the title is put through copy here. Being
 * open or closed is the caller's state, which close changes.
 */
export function Rules({ close }: { close(): void }) {
  const { copy } = useArcadeCopy();
  return (
    <RulesDialog
      title={copy('Whist rules', 'قوانين الويست')}
      sections={SECTIONS}
      tone="accent"
      close={close}
    />
  );
}
