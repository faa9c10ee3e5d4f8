/**
 * id | title | what else it is searched by | first year | genres | scene | overview | seasons × episodes |
 * for a show that is on the air, the days from the server's first start to the season that was its newest then
 */
export const SHOWS = `
201 | House of Kites | بيت الطائرات الورقية | 2020 | Drama, Family | sky | Three generations of kite makers share one roof, one workshop and no opinion. | 3×8
202 | North of Nowhere | شمال اللامكان | 2017 | Crime, Mystery | peaks | The sheriff of a town of ninety knows everybody, which makes each case worse. | 5×10
203 | The Spice Ledger | دفتر البهارات | 2022 | History, Drama | oldTown | A merchant's daughter finds a second set of books, kept in cardamom and clove. | 2×9
204 | Robots at Breakfast | روبوتات على الفطور | 2024 | Animation, Comedy | house | The kitchen appliances have held an election, and the toaster won. | 1×12
205 | Harbour Nights | ليالي الميناء | 2019 | Crime, Thriller | coast | Inspector Reva works the docks from dusk until the first ferry. | 4×8 | -21
206 | Neighbours of the Moon | جيران القمر | 2023 | Science Fiction, Comedy | space | The first lunar suburb has six houses and already a dispute about a fence. | 2×6 | -16
207 | ديوانية الخميس | Thursday Gathering | 2012 | Comedy | oldTown | ستة أصدقاء يجتمعون كل خميس لحل مشاكل العالم، ويزيدونها واحدة. | 8×24
208 | The Night Pharmacy | صيدلية الليل | 2015 | Drama | city | Between midnight and six, everybody who comes in needs something that is not on the shelves. | 7×20
209 | Deep Shelf | الرف العميق | 2021 | Documentary | deep | Each episode sinks five hundred metres farther than the last. | 2×6
210 | Constable Birch | الشرطي بيرش | 1994 | Mystery, Comedy | orchard | A village policeman solves crimes chiefly by staying for tea. | 9×14
211 | أبناء الريح | Children of the Wind | 2018 | History, Adventure | desert | قبيلة تبحث عن الماء، وفتاة تقرأ النجوم أفضل من شيخها. | 3×30
212 | Starboard | الميمنة | 1988 | Science Fiction, Adventure | space | A cargo ship with a crew of nine takes the jobs that heroes turn down. | 7×22
213 | The Rehearsal Room | غرفة البروفة | 2022 | Comedy, Drama | stage | An amateur company has been about to open for three years. | 3×8 | -9
214 | Pinewood Frequency | تردد الصنوبر | 2016 | Horror, Mystery | forest | A fire lookout hears tomorrow's weather on her radio, and then tomorrow's news. | 3×10
215 | Mile Markers | علامات الطريق | 2019 | Documentary, Adventure | road | One road, from its first yard to its last, and everybody who lives beside it. | 4×6
216 | عمارة ٧ | Building Seven | 2020 | Comedy, Family | city | حارس عمارة يعرف أسرار أربع عشرة شقة ولا يحفظ واحداً منها. | 4×15 | -33
217 | The Toll | الرسوم | 2014 | Thriller, Crime | bridge | Two cities, one crossing, and a booth attendant who remembers every face. | 4×10
218 | Juniper and the Giants | جونيبر والعمالقة | 2010 | Animation, Fantasy | peaks | The mountains are only asleep, and a small girl has been hired to keep it so. | 5×26
219 | Salt and Silver | ملح وفضة | 2007 | History, Romance | coast | A fishing fortune is made, married and lost over sixty years. | 5×12
220 | مخفر الواحة | Oasis Station | 2021 | Crime, Comedy | desert | أهدأ مخفر في البلاد مهدد بالإغلاق ما لم تقع جريمة واحدة على الأقل. | 3×12 | -5
221 | Open House | بيت مفتوح | 1999 | Comedy, Family | house | The Pellows put their home up for sale in the first episode and never quite move. | 8×22
222 | Zero Hour Dispatch | بلاغ ساعة الصفر | 2018 | Action, Drama | city | Every episode is one emergency call, from the first ring. | 5×13 | -48
223 | The Ninth Orchard | البستان التاسع | 2023 | Fantasy, Drama | orchard | Each tree holds one year of somebody's life, and the pickers have begun to taste. | 2×8 | +6
224 | حكايات جدتي نورة | Grandmother's Tales | 2005 | Animation, Family | oldTown | كل ليلة حكاية، وكل حكاية تبدأ من شيء في صندوق الجدة. | 4×26
225 | Airborne | في الجو | 2013 | Documentary, History | sky | The people who left the ground before anybody knew how to come down. | 1×8
226 | Pressure Hull | هيكل الضغط | 2020 | Thriller, Science Fiction | deep | The seabed station has air for twelve and a roll call of thirteen. | 3×8
227 | Letters to the Valley | رسائل إلى الوادي | 1981 | Drama, Romance | peaks | A postman reads aloud to those who cannot, and begins to improve the letters. | 4×13
228 | طريق الشمال | The Northern Road | 2022 | Action, Thriller | road | سائقة شاحنة تكتشف أن حمولتها ليست ما كُتب في الأوراق. | 2×10 | -27
229 | Matinee | العرض النهاري | 1976 | Comedy | stage | Life behind the curtain of the worst variety theatre on the coast. | 6×13
230 | The Hollow Acre | الفدان الأجوف | 2021 | Horror, Drama | house | A family inherits a farm on which nothing may be dug. | 2×8
231 | Rangers of Fernwood | حراس الغابة | 2011 | Family, Adventure | forest | Four cousins spend each summer guarding a forest that hardly needs it. | 6×16
232 | نوخذة | The Captain | 2016 | History, Drama | coast | ربان سفينة يعود من رحلة الغوص ليجد المدينة قد تغيّر سيدها. | 2×30
233 | Small Claims | دعاوى صغيرة | 2009 | Comedy, Drama | city | No case is worth more than a used sofa, and every one is fought to the death. | 7×18
234 | The Far Relay | المحطة البعيدة | 2022 | Science Fiction, Mystery | space | Messages from home take eleven years. Today one came in eleven minutes. | 3×10 | -2
235 | Crossings | معابر | 2017 | Romance, Drama | road | Each episode, two people meet halfway. | 3×8
236 | مطبخ أم خالد | Umm Khaled's Kitchen | 2019 | Family, Comedy | house | مطعم بيتي بأربع طاولات، وقائمة انتظار فيها نصف المدينة. | 5×14 | +13
237 | Dune Patrol | دورية الكثبان | 1985 | Action, Adventure | desert | A rescue crew, two old trucks and a thousand miles without a signpost. | 5×20
238 | The Apprentice Witch of Tollby | ساحرة تولبي المتدربة | 2018 | Fantasy, Family | forest | Her spells all work, a week late. | 4×12
239 | Cold Case Lighthouse | قضايا الفنار | 2003 | Mystery, Crime | coast | A retired judge reopens one old file each winter, when the island is cut off. | 6×8
240 | سوق الذهب | The Gold Market | 2023 | Drama, Crime | oldTown | ثلاث عائلات وميزان واحد مغشوش. | 2×15 | -60
241 | Bubble and Squid | فقاعة وحبار | 2014 | Animation, Comedy | deep | Two friends run the only lost property office on the ocean floor. | 4×24
242 | Summit Clinic | عيادة القمة | 2020 | Drama, Adventure | peaks | The highest doctor's surgery in the world is a six-day walk from a second opinion. | 3×10
243 | Voices at the Interval | أصوات الاستراحة | 2024 | Documentary | stage | Twenty minutes in a dressing room, between the first act and the second. | 1×6
244 | رواد | Pioneers | 2024 | Science Fiction, Drama | space | أول طاقم عربي إلى المريخ، وسبعة أشهر من الأسئلة المؤجلة. | 2×8 | +34
245 | The Getaway Instructor | مدرب الهروب | 2021 | Crime, Comedy | road | A driving teacher wonders why his pupils only ask about reversing at speed. | 3×8
246 | Windward Academy | أكاديمية الريح | 2015 | Fantasy, Adventure | sky | A school for balloon pilots, where being sent down is meant literally. | 4×13
247 | بستان الرمان | The Pomegranate Garden | 2010 | Romance, Drama | orchard | حب قديم يعود مع كل موسم قطاف، ويرحل قبل آخر صندوق. | 2×28
248 | Night Shift at the Archive | مناوبة الأرشيف | 2023 | Mystery, Fantasy | city | Whatever is misfiled here stops having happened. | 2×10 | +75
249 | Span | الامتداد | 2012 | Documentary, History | bridge | Six bridges, and the arguments that built them. | 1×6
250 | The Last Week of Summer | آخر أسبوع في الصيف | 2024 | Romance, Family | coast | Four days, four friends and one ferry that they all mean to miss. | 1×4
`;
