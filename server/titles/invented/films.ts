/** id | title | what else it is searched by | year, or days from the server's first start | genres | scene | overview */
export const FILMS = `
101 | The Last Lighthouse | المنارة الأخيرة | 2021 | Drama, Mystery | coast | On the night before its lamp is switched off for good, a keeper sees a ship that sank forty years ago.
102 | Nine Lemons | تسع ليمونات | 2019 | Comedy, Family | orchard | Aunt Widad leaves her whole estate to whoever can make her one stubborn tree bear fruit.
103 | Sand Remembers | الرمل يتذكر | 2023 | Adventure, Drama | desert | A brother and sister cross the dunes with their father's notebook and a guide who has read it already.
104 | Orbit for Two | مدار لاثنين | 2024 | Science Fiction, Romance | space | Two astronauts agree to separate on the ninth day of a four-year flight.
105 | A Quiet Heist | سرقة هادئة | 2018 | Crime, Comedy | city | Four librarians plan to put a stolen book back without anybody noticing.
106 | The Paper Whale | الحوت الورقي | 2022 | Animation, Family | deep | Emi folds her grandfather's last letter into a whale, and it swims off with the ending unread.
107 | Midnight Tram | ترام منتصف الليل | 2020 | Mystery, Romance | bridge | Every night the last tram halts at a stop that is on no map, and every night Yara nearly gets off.
108 | Mango Season | موسم المانجو | 2025 | Romance, Comedy | orchard | Two rival growers have one truck, one road and three days before the harvest spoils.
109 | الباب الأزرق | The Blue Door | 1998 | Drama, Family | oldTown | تعود أمينة بعد عشرين سنة ومعها مفتاح لبيت يسكنه غرباء يعرفون عنها كل شيء.
110 | Eleven Miles of Fog | أحد عشر ميلاً من الضباب | 2009 | Thriller, Mystery | forest | A night bus enters the woods with twelve passengers and leaves with thirteen.
111 | The Cartographer's Cold | زكام رسام الخرائط | 1987 | Comedy, History | peaks | One sneeze moves a border by six miles, and a village wakes up in another country.
112 | Copper Sky | سماء نحاسية | 1974 | Adventure, Action | road | A mail rider carries a pardon across three deserts, a day behind the hangman.
113 | غواص الليل | The Night Diver | 2011 | History, Drama | deep | في آخر مواسم اللؤلؤ يغوص فتى وحده كل ليلة ليسدد دين أبيه.
114 | Signal from Tessaly Nine | إشارة من الكوكب التاسع | 1982 | Science Fiction, Thriller | space | A relay station receives its own distress call, dated next Tuesday.
115 | Second Violin | الكمان الثاني | 2005 | Drama, Romance | stage | After thirty years one chair from the front, Ottilie gets the solo she no longer wants.
116 | Grandmother Takes the Wheel | جدتي تقود | 2016 | Comedy, Adventure | road | She is eighty-one, newly licensed, and the wedding is nine hundred miles away.
117 | The House That Counted | البيت الذي يعد | 2013 | Horror, Mystery | house | Each morning there is one stair more. The family has begun to wonder where they lead.
118 | قهوة على السطح | Coffee on the Roof | 2017 | Romance, Comedy | oldTown | جاران يتخاصمان على حبل غسيل صيفاً كاملاً، ولا يريد أحدهما أن ينتصر.
119 | Thin Air Society | جمعية الهواء الخفيف | 2015 | Documentary, Adventure | peaks | A year with the porters who have stood on the summit more often than anybody they carried.
120 | Balloon Post | بريد المنطاد | 2008 | Animation, Adventure | sky | A young postmistress must deliver a parcel to an island that drifts.
121 | Glass Alibi | حجة من زجاج | 1996 | Crime, Thriller | city | A window cleaner saw everything on the fortieth floor, and cannot say why he was there on a Sunday.
122 | The Fox Who Owed Winter | الثعلب المدين للشتاء | 2019 | Animation, Fantasy | forest | A fox borrows one warm day in January and is asked to pay it back with interest.
123 | قافلة الملح | The Salt Caravan | 1979 | History, Adventure | desert | أربعون جملاً ودليل أعمى وطريق لم يعبره أحد منذ جفّت البئر السابعة.
124 | Low Tide at Marrow Bay | الجزر في الخليج | 2002 | Mystery, Drama | coast | The sea goes out farther than it ever has, and the town sees what it threw in.
125 | Redline Courier | ساعي الخط الأحمر | 2021 | Action, Thriller | road | A bicycle courier has fifty minutes, one kidney on ice and a city closed for a parade.
126 | The Understudy's Ghost | شبح الممثل البديل | 1968 | Comedy, Fantasy | stage | He waited all his life to go on, and sees no reason to stop waiting now.
127 | What the Reef Hears | ما تسمعه الشعاب | 2020 | Documentary | deep | Scientists play the sound of a living reef to a dead one, and wait.
128 | نجمة سهيل | The Southern Star | 2022 | Family, Drama | desert | طفلة تنتظر طلوع سهيل لأن جدها وعدها أن يعود معه.
129 | Dust Harvest | حصاد الغبار | 2014 | Science Fiction, Drama | space | The last farmer on a failing colony refuses the last seat home.
130 | Seven Keys to Wednesday | سبعة مفاتيح للأربعاء | 1993 | Fantasy, Family | house | Two children find the room in which the days of the week are kept, and one is missing.
131 | The Marmalade Affair | قضية المربى | 1964 | Comedy, Crime | orchard | A village show, a stolen recipe and a detective who cannot bear oranges.
132 | Mr Ansel's Receipt | إيصال السيد أنسل | 1989 | Action, Crime | peaks | A tax inspector follows one missing receipt over the highest pass in the country.
133 | آخر قطار إلى الساحل | Last Train to the Coast | 1985 | Drama, Romance | coast | غريبان في مقصورة واحدة، ومع كل منهما رسالة لا ينوي تسليمها.
134 | Nobody Lives at Number Four | لا أحد يسكن الرقم أربعة | 2023 | Horror, Thriller | house | The neighbours take turns to mow its lawn, and none will say who asked them to.
135 | A Small Weather | طقس صغير | 2012 | Romance, Fantasy | sky | A forecaster falls for a man on whom it is always, gently, raining.
136 | Iron Orchard Road | طريق البستان الحديدي | 2007 | Action, Drama | road | Two sisters haul their mother's piano across a country at war with itself.
137 | سر الفنار | The Beacon's Secret | 2006 | Mystery, Thriller | coast | يضيء الفنار المهجور ثلاث ليالٍ متتالية، وفي كل صباح يختفي قارب.
138 | The Owl Parliament | برلمان البوم | 2001 | Animation, Comedy | forest | A field mouse is elected by mistake and turns out to be rather good at it.
139 | Ninety Floors Down | تسعون طابقاً | 2017 | Action, Thriller | city | When the power fails, a lift mechanic is the only one who knows the building's other way out.
140 | The Astronomer of Wadi Rahma | فلكي وادي رحمة | 2010 | History, Drama | oldTown | In 1106 a judge's daughter proves the calendar wrong by one day, and must tell the city.
141 | عرس في الطابق الخامس | Wedding on the Fifth Floor | 2020 | Comedy, Family | city | تعطل المصعد يوم العرس، فصار لكل طابق حفلته ومشكلته.
142 | Bright Static | تشويش ساطع | 1999 | Science Fiction, Mystery | sky | A radio host takes calls from listeners in a city that was never built.
143 | Hands That Build Boats | أيدٍ تبني السفن | 2018 | Documentary, History | coast | Three generations raise one wooden ship without a single drawing.
144 | The Long Way to Breakfast | الطريق الطويل للفطور | 1991 | Comedy, Romance | road | They only meant to find a café that was open.
145 | Under the Ninth Wave | تحت الموجة التاسعة | 1977 | Adventure, Horror | deep | A salvage crew finds the wreck lit, warm and laid for dinner.
146 | مسرح أبو ناصر | Abu Nasser's Theatre | 1972 | Comedy, Drama | stage | فرقة مفلسة تؤدي مسرحية واحدة كل ليلة لمتفرج واحد يدفع ثمن كل المقاعد.
147 | Snowblind Waltz | رقصة الثلج | 1961 | Romance, Drama | peaks | An avalanche shuts a grand hotel with its band, its guests and two people who were once married.
148 | The Cloud Shepherd | راعي الغيوم | 2024 | Animation, Fantasy | sky | A boy loses one cloud of his flock and follows it to a land that has never seen rain.
149 | Counterfeit Spring | ربيع مزيف | 2004 | Crime, Drama | orchard | A forger hides in a farming village and cannot stop improving the church's paintings.
150 | ظل النخلة | The Palm's Shadow | 2015 | Drama | desert | ثلاثة إخوة يقتسمون مزرعة أبيهم، ويختلفون على ظل نخلة واحدة.
151 | Gravity's Apprentice | تلميذ الجاذبية | 2019 | Science Fiction, Adventure | space | A stowaway is the only one awake when the ship begins to fall.
152 | Wolves of the Timber Line | ذئاب حد الأشجار | 1995 | Documentary | forest | One pack, four seasons and not a word of narration.
153 | The Clockmaker's Siege | حصار صانع الساعات | 1983 | History, Action | oldTown | A town with no soldiers holds out for a month by striking the wrong hours.
154 | Encore for Nobody | إعادة بلا جمهور | 2022 | Drama, Mystery | stage | A singer who vanished in mid-song books the same hall twenty-five years later.
155 | رحلة إلى القمر وبالعكس | To the Moon and Back Again | 2021 | Family, Science Fiction | space | يبني صبي صاروخاً في حوش البيت، والمشكلة أنه يطير فعلاً.
156 | The Lodger Upstairs Is Fine | المستأجر بخير | 1971 | Horror, Comedy | house | He pays on time, keeps quiet, and has been dead since March.
157 | Harbour of Small Lies | ميناء الأكاذيب الصغيرة | -24 | Drama, Crime | coast | A customs officer lets one crate through, and the whole town begins to thank her.
158 | مطر في غير موسمه | Rain out of Season | -11 | Romance, Drama | oldTown | تمطر في آب، فيتذكر كل من في الحي وعداً قطعه «حين تمطر في آب».
159 | Velocity Nine | السرعة تسعة | -3 | Action, Science Fiction | road | A test driver outruns the sunset and has trouble getting back.
160 | The Lantern Fish Waltz | رقصة سمكة الفانوس | +0 | Animation, Family | deep | The only fish in the deep who is afraid of the dark sets out to find the switch.
161 | A Map of Our Kitchen | خريطة مطبخنا | +4 | Comedy, Drama | house | Five siblings cook their mother's feast from five different memories of it.
162 | قمة السودة | The Summit | +9 | Adventure, Drama | peaks | معلمة تصعد الجبل كل يوم إلى مدرسة فيها تلميذ واحد.
163 | The Quiet Floor | الطابق الصامت | +17 | Thriller, Mystery | city | A night guard notices that the lift takes four seconds too long between twelve and fourteen.
164 | Pollen | لقاح | +29 | Documentary | orchard | Forty million bees go on tour, with one tired man at the wheel.
165 | Daughters of the Updraught | بنات الريح | +43 | Adventure, History | sky | In 1908 three seamstresses sew the balloon that nobody will let them fly.
166 | الكنز الذي لا يريده أحد | The Unwanted Treasure | +68 | Comedy, Adventure | desert | كل من يجد الكنز يعيد دفنه في أرض جاره.
167 | Moss Covers All | الطحلب يغطي كل شيء | +104 | Horror, Fantasy | forest | The forest is a yard closer every morning, and very polite about it.
168 | Last Call for Saturn | النداء الأخير لزحل | +170 | Science Fiction, Comedy | space | The staff of a spaceport café face their final shift and their first customer.
169 | The Bridge Keeper's Year | سنة حارس الجسر | +260 | Drama, Romance | bridge | He raises the bridge for the same boat every Friday, and has never seen who steers.
170 | Curtain at Dawn | ستارة الفجر | +385 | Drama, History | stage | A company rehearses through the last night of an empire.
`;
