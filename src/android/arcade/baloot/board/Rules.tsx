/*
 * Holds the rules of the game as fixed text in English and Arabic and shows them in the shared
 * rules dialog. None of it is computed from the table: the winning score of 152, for one, is
 * written out here, while the score bar reads its own from the state. A change to a rule therefore
 * has to be made here too, in both languages.
 */
import { RulesDialog } from '../../guide/RulesDialog';
import type { RulesSection } from '../../guide/tableRules';
import { useArcadeCopy } from '../../ui';

/**
 * Each section is a heading and a body, each in English first and then Arabic. The figures hang
 * together. Cards: 4 × 5 and the floor card make 21, then 2 for the buyer and 3 × 3 for the others
 * make 32, or 8 each. Abnat in Sun: 30 a suit is 120, and 10 for the last trick makes 130. In
 * Hokum: 62 in trump, 90 in the other three suits and 10 make 162. Where a project has two figures
 * in brackets, Hokum comes first and Sun second.
 */
const SECTIONS: RulesSection[] = [
  [
    ['Teams & order', 'الفرق والدور'],
    [
      'Four players, with partners sitting opposite. Play moves counter-clockwise, and the dealer moves one seat each hand. The first team to 152 wins the sakka.',
      'أربعة لاعبين، وكل واحد خويّه قدامه. الدور يمشي عكس عقارب الساعة، والتوزيع ينتقل للي بعده كل جولة. أول فريق يوصل ١٥٢ ياخذ الصكة.',
    ],
  ],
  [
    ['Bidding', 'المشترى'],
    [
      'Everyone gets five cards, and one is turned up on the floor. In round 1, Hokum makes the floor suit trump and Sun means no trump; a later player can take a Hokum by calling Sun. After four passes, round 2 allows Hokum in any other suit, or Sun. Four more passes mean a fresh deal. The buyer takes the floor card and 2 more, everyone else 3.',
      'لكل لاعب خمس أوراق، وورقة مكشوفة بالأرض. بالدور الأول الحكم يكون على نوع ورقة الأرض، والصن بدون حكم، واللي بعدك يقدر يقلب الحكم صن. إذا الأربعة قالوا بس يجي الدور الثاني: حكم بأي نوع ثاني أو صن. وإذا قالوا بس مرة ثانية ينعاد التوزيع. المشتري ياخذ ورقة الأرض وورقتين، والباقين ثلاث.',
    ],
  ],
  [
    ['Double', 'الدبل'],
    [
      'After a Hokum contract the defenders may double. A doubled hand goes entirely to whoever wins it.',
      'بعد الحكم يقدر الفريق الثاني يدبّل. الجولة المدبّلة تروح كلها للي يكسبها.',
    ],
  ],
  [
    ['Card ranks', 'قوة الورق'],
    [
      'Sun and side suits: A(11) 10(10) K(4) Q(3) J(2) 9 8 7\nHokum trump: J(20) 9(14) A(11) 10(10) K(4) Q(3) 8 7\nThe last trick is worth 10: 130 abnat in Sun, 162 in Hokum.',
      'الصن وغير الحكم: الإكة (١١)، العشرة (١٠)، الشايب (٤)، البنت (٣)، الولد (٢)، ٩، ٨، ٧\nالحكم: الولد (٢٠)، التسعة (١٤)، الإكة (١١)، العشرة (١٠)، الشايب (٤)، البنت (٣)، ٨، ٧\nآخر أكلة بعشرة، والمجموع ١٣٠ بنط بالصن و١٦٢ بالحكم.',
    ],
  ],
  [
    ['Play', 'اللعب'],
    [
      'Follow the led suit. When trump is led, beat the highest trump if you can. Out of the led suit in Hokum, play anything while your partner is winning; otherwise cut with trump, and go over an opponent’s trump when you can. You are never forced to go under.',
      'العب من نفس النوع النازل. إذا النازل حكم لازم تكبّر إذا تقدر. وإذا ما عندك من النوع بالحكم: العب اللي تبي لو الأكلة لخويّك، وإلا قص بالحكم وكبّر على حكم خصمك إذا تقدر. ومو مجبور تنزّل حكم أصغر.',
    ],
  ],
  [
    ['Projects', 'المشاريع'],
    [
      'Declared with your first card. Only the side with the best project scores.\nSira: 3 in a row (Hokum 2, Sun 4)\n50: 4 in a row (5, 10)\n100: 5 in a row, four 10s, Js, Qs or Ks, or four aces in Hokum (10, 20)\n400: four aces in Sun (40)\nBaloot: K and Q of trump in Hokum, always +2',
      'تعلنها مع أول ورقة، وما تنحسب إلا للفريق اللي مشروعه أكبر.\nسرا: ٣ ورا بعض (٢ بالحكم، ٤ بالصن)\nخمسين: ٤ ورا بعض (٥، ١٠)\nمية: ٥ ورا بعض، أو أربع عشرات أو أولاد أو بنات أو شياب، أو أربع إكك بالحكم (١٠، ٢٠)\nأربعمية: أربع إكك بالصن (٤٠)\nبلوت: شايب وبنت الحكم، ودايم بنقطتين',
    ],
  ],
  [
    ['Scoring', 'الحساب'],
    [
      'Abnat convert to game points: 16 a hand in Hokum, 26 in Sun. If the buyers score fewer than the defenders it is Khasara, and the defenders take everything. All 8 tricks is Kaboot: 25 in Hokum, 44 in Sun.',
      'الأبناط تتحول نقاط: ١٦ للجولة بالحكم و٢٦ بالصن. إذا المشتري جاب أقل من خصمه فهي خسارة، والخصم ياخذ كل شي. واللي ياخذ الأكلات الثمان له كبوت: ٢٥ بالحكم و٤٤ بالصن.',
    ],
  ],
];

/**
 * Keeps nothing open by itself: the board mounts it while its dialog is the rules, and close has
 * to end that. The title is picked by language here, while the sections are passed on with both
 * languages in them.
 */
export function Rules({ close }: { close(): void }) {
  const { copy } = useArcadeCopy();
  return (
    <RulesDialog
      title={copy('Baloot rules', 'قوانين البلوت')}
      sections={SECTIONS}
      tone="accent"
      close={close}
    />
  );
}
