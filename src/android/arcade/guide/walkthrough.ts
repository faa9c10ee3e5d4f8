// biome-ignore lint/style/noRestrictedImports: only a type
import type { IconName } from '@/design/controls/Icon';
import type { Pair } from '@/design/sentence';
import type { Game } from '../catalogue';

/**
 * One row of a guide: an icon, a short heading and the text that explains it. The welcome pages
 * and the intros of the games share this shape, so a new required field has to be added to point
 * as well, or its return type no longer holds.
 */
export interface GuidePoint {
  /**
   * Limited to the names in IconName, so a misspelt icon fails to compile. The type is imported on
   * its own, which means this module doesn't load the icon component at run time.
   */
  icon: IconName;
  /**
   * A pair written inline for one point, or a constant shared between games, as gameGuides does
   * with PLAYING. Treat it as read-only, since other guides may hold the same array.
   */
  title: Pair;
  /**
   * Carries both languages in full, including any figures: the Arabic text writes its own digits,
   * so a number such as 100 in dominoes has to be changed in each half separately.
   */
  detail: Pair;
}

/**
 * The common shape of two kinds of page: the welcome pages below, which belong to no game, and the
 * intros in GAME_GUIDES, which belong to one each. The optional game is what tells them apart, so
 * code that takes a GameGuide can't count on it being there.
 */
export interface GameGuide {
  /**
   * Required here, though gameGuides lets an entry go without one: it fills the gap from
   * GAME_NAMES before the entry becomes a GameGuide. The welcome pages write theirs out by hand.
   */
  title: Pair;
  /**
   * May carry a third element with values for slots in the text, as the solo games do with
   * {summary}. Reading just the first or second string of the pair would then leave the slot
   * unfilled, so resolve the pair as a whole.
   */
  intro: Pair;
  /** Its tile shows above the title. */
  game?: Game;
  /**
   * Shown order is up to the array, so put first what a newcomer needs first. The length varies:
   * snake has a single point, while the 'Playing online' page has six, so a layout can't assume a
   * fixed number. The type also accepts an empty array.
   */
  points: GuidePoint[];
}

/**
 * Builds a row from positional arguments, which keeps the long lists of text compact. The heading
 * comes before the explanation, and both are of type Pair, so passing them the wrong way round
 * compiles and only shows on screen. Each call returns a new object but keeps the arrays it was
 * given: the points of chess and dots that are headed WINNING are separate objects sharing one
 * title. The annotated return type checks the result against GuidePoint here, in one place, and
 * not at every call.
 */
export const point = (icon: IconName, title: Pair, detail: Pair): GuidePoint => ({ icon, title, detail });

/** The pages of the arcade's welcome. */
export const GUIDE: GameGuide[] = [
  {
    title: ['Welcome to Zemb Arcade', 'حيّاك في أركيد زمب'],
    intro: [
      'Cards, boards and puzzles, with your friends or on your own. Pull up a chair.',
      'ورق وألعاب طاولة وألغاز، مع أصحابك أو لحالك. اقلط وخذ لك كرسي.',
    ],
    points: [
      point(
        'people',
        ['With friends', 'مع أصحابك'],
        [
          'Open a table online and share its code. Everyone plays from their own phone.',
          'افتح طاولة أونلاين وأرسل كودها، وكل واحد يلعب من جواله.',
        ],
      ),
      point(
        'phone-portrait',
        ['On this phone & nearby', 'على جوالك أو بالقرب'],
        [
          'No connection? Take on the bots, pass the phone around, or play the person next to you over Bluetooth.',
          'ما فيه نت؟ تحدَّ الروبوتات، أو مرّر الجوال بينكم، أو العب مع اللي جنبك بالبلوتوث.',
        ],
      ),
      point(
        'hand-left',
        ['Getting back here', 'كيف ترجع هنا'],
        [
          'Hold your own picture on the timeline, or tap the Arcade row in Settings.',
          'طوّل الضغطة على صورتك في التايم لاين، أو ادخل الأركيد من الإعدادات.',
        ],
      ),
    ],
  },
  {
    title: ['Your Arcade page', 'صفحة الأركيد'],
    intro: [
      'Your games and your friends’ tables, all on one page.',
      'ألعابك وطاولات أصحابك، كلها في صفحة وحدة.',
    ],
    points: [
      point(
        'star',
        ['Favourites', 'المفضّلة'],
        [
          'Four slots for the games you play most, each one tap away.',
          'أربع خانات لأكثر ألعاب تلعبها، وكل وحدة تفتح بضغطة.',
        ],
      ),
      point(
        'grid',
        ['Open tables', 'الطاولات المفتوحة'],
        [
          'Tables you can play, join or watch. When it’s your turn, the table lights up and moves to the top.',
          'طاولات تلعب فيها أو تدخلها أو تتفرّج عليها. وإذا جاء دورك تنوّر الطاولة وتطلع فوق.',
        ],
      ),
      point(
        'search',
        ['Search & join', 'ابحث وانضم'],
        [
          'Find a table by its game or a player’s name, or type a six-letter code to go straight in.',
          'دوّر على الطاولة باسم اللعبة أو اللاعب، أو اكتب كودها من ست حروف وادخل على طول.',
        ],
      ),
      point(
        'add-circle',
        ['New table', 'طاولة جديدة'],
        [
          'Every game starts here, from a full table to a quick solo run.',
          'كل الألعاب تبدأ من هنا، طاولة كاملة أو جولة سريعة لحالك.',
        ],
      ),
    ],
  },
  {
    title: ['Setting up a table', 'تجهيز الطاولة'],
    intro: [
      'Pick a game, then choose where to play and who gets a seat.',
      'اختر اللعبة، وبعدها حدّد وين تلعب ومين يجلس معك.',
    ],
    points: [
      point(
        'globe',
        ['Online table', 'طاولة أونلاين'],
        [
          'Play with friends wherever they are. Everyone needs a connection.',
          'العب مع أصحابك وين ما كانوا، بس لازم الكل يكون عنده نت.',
        ],
      ),
      point(
        'eye',
        ['Public or private', 'عامة أو خاصة'],
        [
          'A public table shows on your friends’ Arcade page. A private one opens only with its code.',
          'العامة تطلع لأصحابك في صفحة الأركيد، والخاصة ما تنفتح إلا بالكود.',
        ],
      ),
      point(
        'bluetooth',
        ['Offline & Bluetooth', 'بدون نت وبالبلوتوث'],
        [
          'Playing on this phone is always free, against bots or by passing it around. Tic-Tac-Toe also works between two phones nearby.',
          'اللعب على جوالك مجاني دايمًا، ضد الروبوتات أو بتمرير الجوال. وإكس أو تشتغل بعد بين جوالين جنب بعض.',
        ],
      ),
      point(
        'speedometer',
        ['Bot difficulty', 'مستوى الروبوت'],
        [
          'Choose Easy, Normal or Hard in Baloot, Whist, Chess, Connect 4 and Tic-Tac-Toe. Tile Run has Easy and Normal.',
          'اختر سهل أو عادي أو صعب في البلوت والويست والشطرنج وأربعة في صف وإكس أو. وتايل رن فيها سهل وعادي.',
        ],
      ),
    ],
  },
  {
    title: ['Playing online', 'اللعب أونلاين'],
    intro: ['From the first invitation to the last move.', 'من أول دعوة لين آخر حركة.'],
    points: [
      point(
        'share-social',
        ['Share the code', 'شارك الكود'],
        [
          'The host sends the table’s code, and friends take their seats.',
          'مضيف الطاولة يرسل الكود، والأصحاب ياخذون مقاعدهم.',
        ],
      ),
      point(
        'play',
        ['Starting', 'البداية'],
        [
          'The host starts the match. Two-player games and BOTC are for people only; in the others, bots take the empty seats.',
          'مضيف الطاولة هو اللي يبدأ. الألعاب الثنائية وBOTC للناس بس، والباقي تكمّل مقاعدها الروبوتات.',
        ],
      ),
      point(
        'timer',
        ['Turn timer', 'وقت الدور'],
        [
          'Every turn has a clock. If yours runs out, your turns play themselves until you’re back.',
          'كل دور له وقت. إذا خلص وقتك تنلعب أدوارك تلقائي لين ترجع.',
        ],
      ),
      point(
        'headset',
        ['Table voice', 'صوت الطاولة'],
        [
          'Talk while you play. At team tables, voice can be for your team only.',
          'سولف وأنت تلعب. وفي طاولات الفرق يمدي يكون الصوت لفريقك بس.',
        ],
      ),
      point(
        'chatbubble',
        ['Table chat', 'سوالف الطاولة'],
        [
          'Write to everyone at the table, and report any message that crosses the line.',
          'اكتب لكل اللي على الطاولة، وبلّغ عن أي رسالة تتعدّى الحدود.',
        ],
      ),
      point(
        'exit',
        ['Leaving', 'الطلعة'],
        [
          'Leave freely before or after a match. Leaving in the middle of one forfeits it.',
          'اطلع براحتك قبل المباراة أو بعدها. أما الطلعة في نصّها فتنحسب انسحاب.',
        ],
      ),
    ],
  },
  {
    title: ['Rewards and ranking', 'المكافآت والترتيب'],
    intro: [
      'Drop by every day, play a little, and watch it add up.',
      'مرّ كل يوم، العب شوي، وشوف رصيدك يكبر.',
    ],
    points: [
      point(
        'gift',
        ['Coins', 'الكوينز'],
        [
          'Earn them from the daily check-in and challenges. They are never bought or cashed out.',
          'تجمعها من تسجيل اليوم والتحديات. ما تنشرى ولا تتحوّل فلوس.',
        ],
      ),
      point(
        'medal',
        ['Medals', 'الميداليات'],
        [
          'There are eight to collect, for playing, winning and trying new games.',
          'ثمان ميداليات تجمعها باللعب والفوز وتجربة ألعاب جديدة.',
        ],
      ),
      point(
        'trophy',
        ['Leaderboard', 'لوحة الصدارة'],
        [
          'See where you stand in each game, among your friends or against everyone.',
          'شوف ترتيبك في كل لعبة، بين أصحابك أو بين الكل.',
        ],
      ),
      point(
        'eye',
        ['Watching', 'الفرجة'],
        [
          'When a table allows spectators, you can follow the match as it happens.',
          'إذا الطاولة تسمح بالمتفرجين، تقدر تتابع المباراة أول بأول.',
        ],
      ),
    ],
  },
  {
    title: ['Play fair', 'العب بأدب'],
    intro: [
      'Win kindly and lose gracefully. If someone spoils the fun, you don’t have to put up with it.',
      'فز بذوق واخسر بروح رياضية. وإذا أحد خرّب الجو، مو لازم تتحمّله.',
    ],
    points: [
      point(
        'flag',
        ['Report', 'بلّغ'],
        [
          'Report a table or a player right from the table, and we’ll look into it.',
          'بلّغ عن الطاولة أو اللاعب من داخل الطاولة، وحنا نراجع البلاغ.',
        ],
      ),
      point(
        'ban',
        ['Block', 'احظر'],
        [
          'Block a player and they can no longer reach you on Zemb.',
          'احظر اللاعب وما عاد يقدر يوصل لك في زمب.',
        ],
      ),
    ],
  },
];
