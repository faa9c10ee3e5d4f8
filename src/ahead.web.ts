// What the first screen begins with. A browser runs this while it still loads the rest of the app (tools/web/pack.ts), so
// nothing large may be imported here.
import { createSessionRecords } from './core/session/sessionRecords';
import { fontsNamed } from './design/appFonts';
import { APP_FONT_KEY, facesOf, parseAppFont } from './design/fonts';
import { readDesign } from './design/publication/keptDesign';
import { getItem } from './platform/storage/secureStore';
import { fetchFonts } from './platform/text/fontLoading';
import { readFeedAhead } from './timeline/feed/keptFeed';

async function readFeed(): Promise<void> {
  const user = await createSessionRecords().rememberedUser();
  if (user !== null) await readFeedAhead(user);
}

async function fetchReadersFont(): Promise<void> {
  await fontsNamed;
  await fetchFonts(facesOf(parseAppFont(await getItem(APP_FONT_KEY))));
}

export const feedRead = readFeed();
void readDesign();
fetchReadersFont().catch(() => {});
