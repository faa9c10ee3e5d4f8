import { files } from '@/platform/storage/files';
import { go, openAs, press, see, until } from './phone';

test('every section opens', async () => {
  await openAs('layla_n', '/settings');
  await see('Clear cache');
  for (const [section, text] of Object.entries({
    profile: 'Change cover',
    account: 'Confirm email',
    privacy: 'Hide my city',
    appearance: 'Glitter border',
    notifications: 'Post notifications',
    preferences: 'TV genres',
    premium: 'Nothing here yet',
    about: 'Acknowledgements',
    stickers: 'Stickers',
    'message-pin': 'Unlock history',
    report: 'Send report',
    data: 'Download all photos',
  })) {
    await go(`/settings/${section}`);
    await see(text);
  }
  await press('Download my data');
  await until(() => files.exists(`${files.cache}zemb-account-export.zip`));
});
