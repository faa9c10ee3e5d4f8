/*
 * Holds the text shown when a game is first opened, in English and Arabic, and turns it into
 * complete guides keyed by game. Entries are written in a short form through two small builders,
 * one for games at a table and one for solo games that adds a sentence about the leaderboard. When
 * the module loads, the last step walks the entries once, stamps each with its own key and fills a
 * missing title from GAME_NAMES. Lookups take a plain string and may come back undefined, so
 * callers have to handle a game without a guide. The figures in the text are only words: changing
 * a rule in a game changes nothing here.
 */
import type { Pair } from '@/design/sentence';
import { GAME_NAMES, type Game } from '../catalogue';
import { type GameGuide, type GuidePoint, point } from './walkthrough';

/** Its title is the game's name, where it has none of its own. */
type Guide = Omit<GameGuide, 'game' | 'title'> & { title?: Pair };

/**
 * Turns positional arguments into a Guide. The title comes last because it can be left out, as
 * ludo does, while chess passes ['Chess', …]. When left out, the object still has a title key
 * holding undefined. That is why GAME_GUIDES spreads the guide first and writes title after it:
 * with the spread last, the undefined would wipe out the name taken from GAME_NAMES. For ludo, the
 * result is its intro and four points, then game 'ludo' and the title GAME_NAMES.ludo.
 */
const table = (intro: Pair, points: GuidePoint[], title?: Pair): Guide => ({ title, intro, points });

/**
 * Wraps a one-line summary in a shared intro and hands it to table without a title, so a solo game
 * goes by its name in GAME_NAMES. The third element of the pair carries the value for the
 * {summary} slot, and that value is itself a pair, so both languages travel together. For sudoku
 * the English reads "One grid, one solution, and all the quiet you need. Your best score syncs to
 * the leaderboard." The templates add only a space after the slot, so a summary must be a full
 * sentence with its own full stop. Use table for a game without a synced best score.
 */
const solo = (summary: Pair, ...points: GuidePoint[]) =>
  table(
    [
      '{summary} Your best score syncs to the leaderboard.',
      '{summary} وأفضل نتيجة لك تنرفع للوحة الصدارة.',
      { summary },
    ],
    points,
  );

/**
 * Headings used by several games are kept once so that their wording can't drift apart. This one
 * serves chess, dots, connect_four and tictactoe. The guides hold the same array, not copies, so
 * changing it in place would change the heading in all four; a game that needs other words should
 * pass its own pair, as dominoes does with ['Regular', …].
 */
const WINNING: Pair = ['Winning', 'الفوز'];
/**
 * Heads the point on how a turn is played in dominoes, baloot and zemb_one. In each pair the
 * English comes first and the Arabic second; both are plain strings, so the compiler won't notice
 * if they are swapped.
 */
const PLAYING: Pair = ['Playing', 'اللعب'];
/**
 * Heads the points on buttons and gestures in jump_run, snake and tetris. Other solo games name
 * the action instead, such as 'Swiping' in game2048, so this is no required heading. Each use
 * brings its own icon: 'game-controller', 'swap-horizontal' and 'refresh'.
 */
const CONTROLS: Pair = ['Controls', 'التحكم'];

/** Wizard's chess is offered no more, so nobody comes to it for the first time. */
const GUIDES: Record<Exclude<Game, 'wizards_chess'>, Guide> = {
  dominoes: table(
    ['Match the ends and be the first to empty your hand.', 'ركّب على الأطراف وخلّص أحجارك قبل الكل.'],
    [
      point('albums', PLAYING, [
        'Place a tile on an end that shows the same number. If nothing fits, draw, and pass once there is nothing left to draw.',
        'حط حجرك على طرف بنفس الرقم. ما عندك شي يركب؟ اسحب، وإذا خلص السحب قول باس.',
      ]),
      point(
        'trophy',
        ['Regular', 'العادي'],
        [
          'Two open ends. Win rounds to collect points: first to 100 wins.',
          'طرفين مفتوحين. اجمع النقاط من الجولات، وأول من يوصل ١٠٠ يفوز.',
        ],
      ),
      point(
        'calculator',
        ['American', 'الأمريكي'],
        [
          'Up to four ends, and you score whenever they add up to a multiple of five. First to 150 wins.',
          'أربعة أطراف بالكثير، وتسجّل كل ما صار مجموعها من مضاعفات الخمسة. أول من يوصل ١٥٠ يفوز.',
        ],
      ),
    ],
    ['Dominoes', 'الدومينو'],
  ),
  baloot: table(
    [
      'Two against two, with your partner across the table. The first team to 152 wins.',
      'اثنين ضد اثنين وخويّك قبالك. أول فريق يوصل ١٥٢ ياخذ الصكة.',
    ],
    [
      point(
        'cart',
        ['Buying', 'المشترى'],
        [
          'Call Hokum on the turned card’s suit, call Sun, or pass. If everyone passes, a second round lets you name another suit.',
          'قول حكم على نوع ورقة الأرض، أو صن، أو بس. وإذا الكل قال بس، يجي الدور الثاني وتحكم فيه بنوع غيره.',
        ],
      ),
      point('albums', PLAYING, [
        'Only the cards you may play lift up. Tap a greyed card to learn why it can’t go.',
        'ما يرتفع إلا الورق اللي يحق لك تلعبه. اضغط أي ورقة باهتة تعرف السبب.',
      ]),
      point(
        'megaphone',
        ['Projects', 'المشاريع'],
        [
          'Your projects are declared with your first card, unless you hide them.',
          'مشاريعك تنعلن لحالها مع أول ورقة تلعبها، إلا إذا أخفيتها.',
        ],
      ),
      point(
        'help-circle',
        ['On the table', 'على الطاولة'],
        [
          'The rules book is always at hand, and the recap shows how each hand was scored.',
          'كتاب القوانين دايم عندك، وملخص الجولة يوريك كيف انحسبت النقاط.',
        ],
      ),
    ],
    ['Baloot', 'البلوت'],
  ),
  whist: table(
    ['Take tricks together with the partner across from you.', 'اجمع الأكلات مع خويّك اللي قبالك.'],
    [
      point(
        'albums',
        ['Tricks', 'الأكلات'],
        [
          'Follow the suit that was led if you can. The highest trump takes the trick, or else the highest card of that suit.',
          'العب من نفس النوع إذا عندك. أعلى حكم ياخذ الأكلة، وإذا ما فيه حكم فأعلى ورقة من النوع النازل.',
        ],
      ),
      point(
        'trophy',
        ['Classic', 'كلاسيك'],
        [
          'A turned card sets the trump. The first team to 7 points wins.',
          'الورقة المكشوفة تحدّد الحكم. أول فريق يوصل ٧ نقاط يفوز.',
        ],
      ),
      point(
        'megaphone',
        ['Bid', 'المزايدة'],
        [
          'Bid from 7 to 13 tricks, then make good on it. The first team to 10 points wins.',
          'زايد من ٧ لين ١٣ أكلة، وبعدها وفّ بكلمتك. أول فريق يوصل ١٠ نقاط يفوز.',
        ],
      ),
      point(
        'help-circle',
        ['On the table', 'على الطاولة'],
        [
          'Buttons on the table show the last trick, the recap and the rules.',
          'أزرار الطاولة توريك آخر أكلة والملخص والقوانين.',
        ],
      ),
    ],
    ['Whist', 'الويست'],
  ),
  zemb_one: table(
    [
      'Be the first with no cards left, and make it hard for everyone else.',
      'خلّص ورقك قبل الكل، وصعّبها على الباقين.',
    ],
    [
      point('albums', PLAYING, [
        'Match the top card by colour, number or symbol. A wild card lets you pick the colour.',
        'طابق الورقة اللي فوق باللون أو الرقم أو الرمز. والجوكر يخلّيك تختار اللون.',
      ]),
      point(
        'layers',
        ['Stacking', 'التركيب'],
        [
          'Hit by a +2 or +4? Stack another of the same on it and pass the whole lot on.',
          'جاتك +٢ أو +٤؟ ركّب عليها مثلها ومرّرها كلها للي بعدك.',
        ],
      ),
      point(
        'download',
        ['Drawing', 'السحب'],
        ['With nothing to play, tap the deck to draw.', 'ما عندك شي تلعبه؟ اضغط الرزمة واسحب.'],
      ),
      point(
        'megaphone',
        ['ONE!', 'وان!'],
        ['Call ONE when you’re down to your last card.', 'قول وان إذا بقت لك ورقة وحدة.'],
      ),
    ],
  ),
  ludo: table(
    [
      'Race your four chips around the board and bring them all home.',
      'لفّ بقطعك الأربع حول اللوحة ووصّلها كلها للبيت.',
    ],
    [
      point(
        'dice',
        ['Rolling', 'الرمي'],
        [
          'A six brings a chip out and earns another roll. Three sixes in a row end your turn.',
          'الستة تطلّع قطعة وتعطيك رمية زيادة. وثلاث ستات ورا بعض تضيّع دورك.',
        ],
      ),
      point(
        'locate',
        ['Capturing', 'الأكل'],
        [
          'Land on a rival’s chip to send it back to the start. Chips are safe on a star, and in pairs.',
          'اوقف على قطعة خصمك وترجع للبداية. والقطع أمان على خانة النجمة، وإذا كانت ثنتين مع بعض.',
        ],
      ),
      point(
        'home',
        ['Home', 'البيت'],
        ['A chip needs the exact count to get home.', 'القطعة ما تدخل البيت إلا بالعدد بالضبط.'],
      ),
      point(
        'people',
        ['Two against two', 'اثنين ضد اثنين'],
        [
          'Partners sit opposite and win together. Once your chips are home, you roll for your partner’s.',
          'خويّك قبالك وتفوزون مع بعض. إذا وصّلت قطعك، ترمي لقطع خويّك.',
        ],
      ),
    ],
  ),
  tile_run: table(
    [
      'Lay your tiles down in sets and be the first to clear your rack.',
      'نزّل أحجارك في مجموعات وفضّي رفّك قبل الكل.',
    ],
    [
      point(
        'albums',
        ['Sets', 'المجموعات'],
        [
          'Three or more tiles: one number in different colours, or a run in one colour. A joker stands in for any tile.',
          'ثلاثة أحجار أو أكثر: نفس الرقم بألوان مختلفة، أو سلسلة بلون واحد. والجوكر يسدّ مكان أي حجر.',
        ],
      ),
      point(
        'flag',
        ['Opening', 'الافتتاح'],
        [
          'Your first play must be worth at least 30 points, all from your own rack.',
          'أول نزلة لك لازم تسوى ٣٠ نقطة على الأقل، وكلها من رفّك.',
        ],
      ),
      point(
        'hand-left',
        ['Moving tiles', 'تحريك الأحجار'],
        [
          'Drag tiles between your rack and the table. Two buttons sort the rack, by number or by colour.',
          'اسحب الأحجار بين رفّك والطاولة. وعندك زرّين يرتّبون الرف بالرقم أو باللون.',
        ],
      ),
      point(
        'checkmark-circle',
        ['Play or draw', 'العب أو اسحب'],
        [
          'One button ends your turn. When it’s green, it plays what you laid down. Otherwise it takes that back and draws a tile.',
          'زر واحد ينهي دورك. إذا صار أخضر يعتمد اللي نزّلته، وإلا يرجّعه لرفّك ويسحب لك حجر.',
        ],
      ),
    ],
  ),
  chess: table(
    ['The whole game, by the full rules. White moves first.', 'اللعبة كاملة بكل قوانينها، والأبيض يبدأ.'],
    [
      point(
        'finger-print',
        ['Moving', 'التحريك'],
        [
          'Tap a piece to see where it can go, then tap a square.',
          'اضغط القطعة تشوف وين تقدر تروح، وبعدها اضغط المربع.',
        ],
      ),
      point('trophy', WINNING, [
        'Checkmate the king to win. Stalemate, repetition or too few pieces make a draw.',
        'تفوز بكش مات. وإذا انخنق الملك أو تكرّر الوضع أو ما كفّت القطع فهي تعادل.',
      ]),
      point(
        'arrow-up',
        ['Promotion', 'الترقية'],
        ['A pawn that reaches the far side becomes a queen.', 'الجندي اللي يوصل آخر صف يصير وزير.'],
      ),
    ],
    ['Chess', 'الشطرنج'],
  ),
  dots: table(
    ['Take turns drawing one line between two dots.', 'كل واحد بدوره يرسم خط بين نقطتين.'],
    [
      point(
        'square',
        ['Close a box', 'سكّر مربع'],
        [
          'Draw a box’s fourth side to score it and play again.',
          'ارسم الضلع الرابع، ينحسب لك المربع وتلعب مرة ثانية.',
        ],
      ),
      point('trophy', WINNING, [
        'When every line is drawn, whoever has the most boxes wins. A tie goes to whoever plays first.',
        'إذا خلصت الخطوط يفوز اللي معه مربعات أكثر، وإذا تعادلتوا يفوز اللي يلعب أول.',
      ]),
      point(
        'bulb',
        ['A tip', 'نصيحة'],
        [
          'Avoid drawing a box’s third side: it’s a gift to the next player.',
          'لا ترسم الضلع الثالث، تراه هدية للي بعدك.',
        ],
      ),
    ],
  ),
  connect_four: table(
    ['Line up four discs before your opponent does.', 'صفّ أربعة أقراص قبل خصمك.'],
    [
      point(
        'arrow-down',
        ['Dropping', 'التنزيل'],
        [
          'Tap a column, and your disc falls to its lowest free spot.',
          'اضغط العمود ويطيح قرصك لآخر خانة فاضية.',
        ],
      ),
      point('trophy', WINNING, [
        'Four in a line wins: across, down or diagonally. A full board is a draw.',
        'أربعة بالعرض أو بالطول أو بالمايل تفوّزك. وإذا امتلت اللوحة فهي تعادل.',
      ]),
    ],
  ),
  tictactoe: table(
    ['The quickest match in the Arcade.', 'أسرع مباراة في الأركيد.'],
    [
      point('trophy', WINNING, [
        'Get three in a line. A full grid without one is a draw.',
        'صفّ ثلاثة على خط واحد. وإذا امتلت الخانات بدون صف فهي تعادل.',
      ]),
      point(
        'infinite',
        ['Modes', 'الأنظمة'],
        [
          'On this phone, try Infinity, where your oldest mark vanishes, or the 4×4 grid. You can also play a phone nearby.',
          'على جوالك جرّب «بلا نهاية» اللي تختفي فيها أقدم علامة لك، أو شبكة ٤×٤. وتقدر تلعب مع جوال جنبك.',
        ],
      ),
    ],
  ),
  mafia: table(
    [
      'The Mafia are hiding in town. Find them before they are half of those left.',
      'المافيا متخبّين بينكم. اكشفوهم قبل ما يصيرون نص الباقين.',
    ],
    [
      point(
        'eye-off',
        ['Your role', 'دورك'],
        [
          'Tap your role card to see who you are, and again to hide it from curious eyes.',
          'اضغط بطاقتك تعرف مين أنت، واضغطها مرة ثانية تخفيها عن اللي حولك.',
        ],
      ),
      point(
        'moon',
        ['Night', 'الليل'],
        [
          'The Mafia pick a target, the Doctor protects someone, and the Detective checks a suspect.',
          'المافيا تختار ضحية، والدكتور يحمي واحد، والمحقق يكشف عن مشتبه.',
        ],
      ),
      point(
        'sunny',
        ['Day', 'النهار'],
        [
          'Talk it over, say when you’re ready, then vote someone out.',
          'تناقشوا، وعلّم إنك جاهز، وبعدها صوّتوا مين يطلع.',
        ],
      ),
    ],
  ),
  watertower: table(
    [
      'One of you is the Demon. Execute them and Good wins, unless another takes their place; with only two alive, Evil wins.',
      'واحد منكم هو الشيطان. إذا أعدمتوه وما أخذ مكانه أحد يفوز الخير، وإذا ما بقى إلا لاعبين اثنين أحياء يفوز الشر.',
    ],
    [
      point(
        'moon',
        ['Night', 'الليل'],
        [
          'What you learn at night appears on your role card. Your neighbors are the numbers next to yours, in a circle.',
          'أي معلومة توصلك بالليل تطلع على بطاقة دورك، وما يشوفها غيرك. وجيرانك هم أصحاب الأرقام اللي جنب رقمك، على شكل دائرة.',
        ],
      ),
      point(
        'megaphone',
        ['Day', 'النهار'],
        [
          'Talk, whisper to one player, nominate and vote. Whoever gets the most votes, at least half the living, dies at dusk.',
          'تكلّم قدام الكل، أو اهمس للاعب، ورشّح اللي تشك فيه وصوّت. واللي عليه أكثر الأصوات ينعدم المغرب، إذا وصلت نص عدد الأحياء.',
        ],
      ),
      point(
        'chatbubbles',
        ['Private channels', 'القنوات الخاصة'],
        [
          'Private conversations have their own tabs in the chat. Check the tab before you send.',
          'المحادثات الخاصة لها تبويبات في سوالف الطاولة. تأكّد من التبويب قبل ما ترسل.',
        ],
      ),
    ],
  ),
  solitaire: solo(
    ['Bring a shuffled deck back into order.', 'رجّع الورق المخلوط لترتيبه.'],
    point(
      'albums',
      ['Foundations', 'الأساسات'],
      [
        'Build each suit from Ace to King. Tap a card to send it to the best spot, or drag it yourself.',
        'رتّب كل نوع من الإكة للشايب. اضغط الورقة تروح لأنسب مكان، أو اسحبها بنفسك.',
      ],
    ),
  ),
  game2048: solo(
    ['Merge your way up to 2048, then keep going.', 'ادمج لين توصل ٢٠٤٨، وبعدها كمّل.'],
    point(
      'swap-horizontal',
      ['Swiping', 'السحب'],
      [
        'Swipe to slide every tile; two of the same number merge. You have three undos per run.',
        'اسحب وتتحرك كل المربعات، وكل رقمين متشابهين يندمجون. عندك ثلاث تراجعات في الجولة.',
      ],
    ),
  ),
  minesweeper: solo(
    ['Open every safe cell without setting off a mine.', 'افتح كل الخانات الآمنة بدون ما تدوس لغم.'],
    point(
      'flag',
      ['Dig & flag', 'احفر وعلّم'],
      [
        'A number tells how many mines touch its cell. Tap to dig, hold to plant a flag.',
        'الرقم يقول لك كم لغم حول الخانة. اضغط تحفر، وطوّل الضغطة تحط علم.',
      ],
    ),
  ),
  sudoku: solo(
    ['One grid, one solution, and all the quiet you need.', 'شبكة وحدة وحل واحد، وخذ راحتك.'],
    point(
      'grid',
      ['Rules', 'القوانين'],
      [
        'Every row, column and box holds 1 to 9 exactly once. Use notes to pencil in what might fit.',
        'كل صف وعمود ومربع فيه الأرقام من ١ لين ٩ بدون تكرار. واكتب احتمالاتك بالملاحظات.',
      ],
    ),
  ),
  triple: solo(
    ['Dig through the pile, three of a kind at a time.', 'فكّك الكومة ثلاث قطع ورا ثلاث.'],
    point(
      'layers',
      ['Clearing', 'المسح'],
      [
        'Tap tokens into the seven slots, where three alike clear. Meet the level’s goals before the slots fill up.',
        'اضغط القطع تنزل في الخانات السبع، وكل ثلاث متشابهة تنمسح. حقّق أهداف المرحلة قبل ما تمتلي الخانات.',
      ],
    ),
  ),
  loop: solo(
    ['Sort the blocks off the belt before it overflows.', 'افرز المكعبات من السير قبل ما يفيض.'],
    point(
      'sync',
      ['Shuttles', 'العربات'],
      [
        'Tap a one-colour shuttle to pull that colour off the belt; once full, it leaves. A mixed shuttle throws its top blocks back instead.',
        'اضغط عربة بلون واحد تسحب لونها من السير، وإذا امتلت تمشي. أما العربة المخلوطة فترجّع اللي فوقها للسير.',
      ],
    ),
  ),
  flow: solo(
    ['Clear the picture, one colour at a time.', 'امسح الرسمة لون ورا لون.'],
    point(
      'color-palette',
      ['Shooters', 'القاذفات'],
      [
        'A shooter hits only its own colour, and only when that pixel is first in line. With shots left, it takes one of five waiting spots.',
        'القاذف ما يصيب إلا لونه، وبس إذا كان أول بكسل قدامه. وإذا بقت معه طلقات ياخذ مكان من خمس أماكن انتظار.',
      ],
    ),
  ),
  jump_run: solo(
    ['Run and jump through four worlds.', 'اركض ونط في أربع عوالم.'],
    point('game-controller', CONTROLS, [
      'Move with the pad, hold B to run, and press A to jump.',
      'تحرّك بالأسهم، واضغط B مطوّل تركض، وA تنط.',
    ]),
    point(
      'arrow-down',
      ['Stomp & bump', 'ادعس وانطح'],
      [
        'Land on enemies to stomp them. Bump blocks from below for coins and power-ups.',
        'نط فوق الأعداء تدعسهم، وانطح الصناديق من تحت تطلع لك عملات وقوى.',
      ],
    ),
    point(
      'flag',
      ['Reach the flag', 'اوصل للعلم'],
      [
        'The checkpoint saves your place, and the flag ends the stage. You can pause or change the skin at any time.',
        'نقطة الحفظ تحفظ مكانك، والعلم ينهي المرحلة. وتقدر توقّف اللعب أو تغيّر الشكل بأي وقت.',
      ],
    ),
  ),
  pacman: solo(
    ['Clear the maze with four ghosts on your tail.', 'نظّف المتاهة وأربع أشباح وراك.'],
    point(
      'ellipse',
      ['Moving', 'التحريك'],
      [
        'Swipe to turn, and eat every dot. A big dot lets you chase the ghosts for a while.',
        'اسحب عشان تلف، وكُل النقاط كلها. النقطة الكبيرة تخلّيك أنت اللي تطارد الأشباح شوي.',
      ],
    ),
  ),
  snake: solo(
    ['Eat, grow, and stay out of your own way.', 'كُل واكبر، وانتبه لا تصدم نفسك.'],
    point('swap-horizontal', CONTROLS, [
      'Swipe to steer; leave by one edge and you return by the other. Gold is worth extra points, and blue saves you from one crash.',
      'اسحب توجّه، وإذا طلعت من طرف ترجع من الثاني. الذهبية تعطيك نقاط زيادة، والزرقا تحميك من صدمة وحدة.',
    ]),
  ),
  tetris: solo(
    ['Fill whole rows before the stack reaches the top.', 'كمّل الصفوف قبل ما توصل المكعبات للسقف.'],
    point('refresh', CONTROLS, [
      'Tap to rotate and swipe sideways to move. Swipe down to drop the piece, or up to hold it for later.',
      'اضغط تلف القطعة، واسحب يمين أو يسار تحرّكها. اسحب لتحت تنزّلها، ولفوق تحتفظ فيها لبعدين.',
    ]),
  ),
  candy: solo(
    ['Line up gems and set off the longest chain you can.', 'صفّ الجواهر وفجّر أطول سلسلة تقدر عليها.'],
    point(
      'diamond',
      ['Combos', 'الكومبو'],
      [
        'Swap two neighbours to match three; longer matches leave special gems. Clearing charges the hammer, which smashes any gem.',
        'بدّل جوهرتين جنب بعض وطابق ثلاث، والأطول يترك لك جواهر خاصة. والمسح يشحن المطرقة اللي تكسر أي جوهرة.',
      ],
    ),
  ),
  blockblast: solo(
    ['Find room for every piece, for as long as you can.', 'دوّر لكل قطعة مكان، لأطول وقت تقدر.'],
    point(
      'grid',
      ['Placing', 'التركيب'],
      [
        'Drag a piece onto the grid, or tap it and then its place. Full rows and columns clear.',
        'اسحب القطعة للشبكة، أو اضغطها واضغط مكانها. الصف أو العمود اللي يكتمل ينمسح.',
      ],
    ),
  ),
};

/** What each game says for itself when it is opened for the first time. */
export const GAME_GUIDES: Partial<Record<string, GameGuide>> = Object.fromEntries(
  (Object.entries(GUIDES) as [Game, Guide][]).map(([game, guide]) => [
    game,
    { ...guide, game, title: guide.title ?? GAME_NAMES[game] },
  ]),
);
