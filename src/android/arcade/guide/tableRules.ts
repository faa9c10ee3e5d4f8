/*
 * Holds the longer rules of some games as bilingual text, grouped into titled sections.
 * RulesButton looks a game up by its key and passes the sections on to RulesDialog, which draws
 * them in the order written here. A game without an entry yields undefined, and the button then
 * renders nothing, so adding an entry is enough to make the button appear wherever it is already
 * placed for that game. Some figures are also given in the short intros of gameGuides, such as the
 * 100 and 150 points of dominoes, so a changed rule has to be edited in both places and in both
 * languages.
 */
import type { Pair } from '@/design/sentence';
import type { ArcadeGame } from '../catalogue';

/**
 * A tuple whose first pair is the heading and whose remaining pairs are paragraphs, in reading
 * order. For 'The set' in dominoes, RulesDialog takes ['The set', …] as the heading and is left
 * with one paragraph, the pair that starts 'A double-six set of 28 tiles'. The type demands a
 * heading but allows no paragraphs at all. Longer text can be split by adding another pair after
 * the first, without touching the dialog. The labels title and paragraphs are only names for the
 * reader; position alone decides the role. The English halves serve as React keys, so headings
 * must differ within one game, and paragraphs within one section.
 */
export type RulesSection = readonly [title: Pair, ...paragraphs: Pair[]];

/** The rules that a table offers in its header; other games explain theirs on the board. */
export const TABLE_RULES: Partial<Record<ArcadeGame, RulesSection[]>> = {
  connect_four: [
    [
      ['Rules', 'القوانين'],
      [
        'The grid stands upright, 7 columns by 6 rows. Take turns dropping one disc into any column that isn’t full; it falls to the lowest empty slot. Four or more in a line, across, down or diagonally, wins. If all 42 slots fill without a line, it’s a draw.',
        'الشبكة واقفة، ٧ أعمدة في ٦ صفوف. كل واحد بدوره ينزّل قرص في عمود مو مليان، ويطيح لآخر خانة فاضية. اللي يصفّ أربعة أو أكثر بالعرض أو بالطول أو بالمايل يفوز. وإذا امتلت الـ٤٢ خانة بدون صف فهي تعادل.',
      ],
    ],
    [
      ['Tactics', 'تكتيك'],
      [
        'Take the centre column early: it belongs to the most lines. Before each drop, make sure you aren’t opening a winning slot right above it. Build two threats at once, since only one can be blocked. A line open at both ends is far stronger than a blocked one.',
        'امسك العمود الأوسط بدري، لأن أكثر الصفوف تمرّ فيه. قبل ما تنزّل قرصك تأكّد إنك ما تفتح لخصمك خانة فوز فوقه. سوِّ تهديدين مع بعض، ما يقدر يسدّ إلا واحد. والصف المفتوح من الطرفين أقوى بكثير من المسدود.',
      ],
    ],
  ],
  dominoes: [
    [
      ['The set', 'الطقم'],
      [
        'A double-six set of 28 tiles. Two to four players take 7 each, and the rest lie face down as the boneyard. Four players may pair up two against two, partners sitting opposite.',
        'طقم دبل ستة من ٢٨ حجر. يلعب من اثنين لأربعة، كل واحد ياخذ ٧، والباقي يبقى مقلوب للسحب. والأربعة يقدرون يلعبون اثنين ضد اثنين، كل واحد مقابل خويّه.',
      ],
    ],
    [
      ['Opening', 'الافتتاح'],
      [
        'The highest double opens the first round, or the heaviest tile when nobody holds a double. After that, the winner of the last round leads any tile.',
        'أعلى دبل يفتح الجولة الأولى، وإذا ما أحد معه دبل يفتح أثقل حجر. بعدها يبدأ الفايز بالجولة اللي قبل بأي حجر.',
      ],
    ],
    [
      ['Playing', 'اللعب'],
      [
        'Match one half of a tile to an open end. With no match, draw until you can play. You may pass only when the boneyard is empty.',
        'ركّب نص حجرك على طرف مفتوح بنفس الرقم. ما عندك؟ اسحب لين يجيك حجر يركب. وما تقول باس إلا إذا خلصت أحجار السحب.',
      ],
    ],
    [
      ['Ending a round', 'نهاية الجولة'],
      [
        'Empty your hand to score the pips left in the opposing hands. When everyone passes, the lowest hand scores the others’ pips minus its own. A tie scores nothing.',
        'إذا خلّصت أحجارك تاخذ النقاط الباقية في يد خصومك. وإذا الكل قال باس، صاحب أخف يد ياخذ نقاط الباقين ناقص نقاطه. والتعادل ما له نقاط.',
      ],
    ],
    [
      ['Regular', 'العادي'],
      [
        'Two open ends, and only the results of rounds score. First to 100 wins.',
        'طرفين مفتوحين، والنقاط من نتيجة الجولة بس. أول من يوصل ١٠٠ يفوز.',
      ],
    ],
    [
      ['American', 'الأمريكي'],
      [
        'Every round opens on the highest double, and four ends can open from it. Whenever the open ends add up to a multiple of 5 you score that total; a double at an end counts both halves. Once the opening double has tiles on both sides, its top and bottom open too. Round points go to the nearest 5. First to 150 wins.',
        'كل جولة تفتح بأعلى دبل، وتتفرّع منه أربعة أطراف. كل ما صار مجموع الأطراف من مضاعفات الـ٥ ينحسب لك، والدبل على الطرف ينحسب بنصّينه. إذا انلعب على جنبين دبل الافتتاح ينفتح من فوق ومن تحت. نقاط الجولة تتقرّب لأقرب ٥. أول من يوصل ١٥٠ يفوز.',
      ],
    ],
  ],
  mafia: [
    [
      ['Night', 'الليل'],
      [
        'The town sleeps while the Mafia, the Doctor and the Detective act in secret.',
        'المدينة تنام، والمافيا والدكتور والمحقق يتحرّكون بالسر.',
      ],
    ],
    [
      ['Day', 'النهار'],
      [
        'At dawn you see what happened. Talk through your reads, then get ready to vote.',
        'مع الفجر تعرفون وش صار. تناقشوا في شكوككم، وبعدها استعدّوا للتصويت.',
      ],
    ],
    [
      ['Vote', 'التصويت'],
      [
        'Choose a suspect or skip. The one with the most votes is out only if they beat every other suspect and the number of skips.',
        'اختر مشتبه أو تخطَّ. صاحب أكثر أصوات يطلع بس إذا أصواته أكثر من أي مشتبه ثاني ومن عدد اللي تخطّوا.',
      ],
    ],
    [
      ['Roles', 'الأدوار'],
      [
        'The Mafia choose someone to eliminate each night. The Doctor protects one player, never the same one twice in a row. The Detective checks whether one player is Mafia. Citizens talk it out and vote the Mafia off.',
        'المافيا تختار كل ليلة واحد تطلّعه. الدكتور يحمي لاعب، بس مو نفسه ليلتين ورا بعض. المحقق يكشف عن لاعب هو مافيا أو لا. والمواطنين يتناقشون ويطلّعون المافيا بالتصويت.',
      ],
    ],
    [
      ['Private reads', 'علاماتك الخاصة'],
      [
        'Tap the tag under a player to cycle through Clear, Trust, Sus and Mafia? Your tags stay on this phone.',
        'اضغط العلامة تحت اللاعب تتنقّل بين: ما عليه، أثق فيه، مشكوك، مافيا؟ وعلاماتك تبقى على جوالك بس.',
      ],
    ],
  ],
};
