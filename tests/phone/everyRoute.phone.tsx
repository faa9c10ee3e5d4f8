import { router } from 'expo-router';
import { go, openAs, routes, screen, settle } from './phone';

const addresses = routes
  .keys()
  .filter((file) => !/\/(_layout|\+native-intent)\./.test(file))
  .map((file) => file.replace(/^\.|(\/index)?\.tsx$/g, '').replace(/\[\w+\]/g, 'unknown') || '/');

// The features' own files open the routes that take an id with real records.
test.each(['en', 'ar'] as const)(
  'every route opens in %s, also for an id that does not exist',
  async (locale) => {
    await openAs('noura_k', '/', { locale });
    for (const address of addresses) {
      await go(address);
      expect({ address, drawn: screen.queryAllByText(/./).length > 0 }).toEqual({ address, drawn: true });
      if (router.canDismiss()) router.dismissAll();
      await settle();
    }
  },
);
