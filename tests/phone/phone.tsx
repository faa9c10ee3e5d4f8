// What a test of the phone stands on: the real routes and the phone's own twins, against a server with the demo data.
// Each file has that data anew, which its tests share.
// A test fails on any warning, and on any view that Android would refuse.
import { fireEvent, render, screen } from '@testing-library/react-native';
import { ExpoRoot, type Href, router } from 'expo-router';
import requireContext from 'expo-router/build/testing-library/require-context-ponyfill';
import { changeAccount } from '@/core/account';
import { request } from '@/core/api';
import { accountKey } from '@/design/appearanceStore';
import { setItem } from '@/platform/storage/secureStore';
import { PASSWORD } from '../server';
import { comeToFront, device, resetDevice } from './device/device';
import { dropSockets } from './device/network';
import { faults, judge, judgeStyle } from './judge';

export { device, request, screen };
export const { server } = outside;
export const routes = requireContext(`${process.cwd()}/src/routes`);

/** By the phone's clock, which a busy machine slows down. */
const PATIENCE = 60_000;
// A list cannot find its end here, where it is not measured in time.
const HARMLESS =
  /not wrapped in act|not configured to support act|VideoPlayer\.replace|bootstrap initial scroll aborted/;

for (const level of ['error', 'warn'] as const) {
  console[level] = (...parts) => {
    const text = parts.map((part) => String(part?.stack ?? part)).join(' ');
    if (!HARMLESS.test(text)) faults.add(text.slice(0, 700));
  };
}

const viewMethods = require('@react-native/jest-preset/jest/MockNativeMethods').default;
viewMethods.setNativeProps.mockImplementation(({ style }: { style: object }) =>
  judgeStyle(style, 'a moved view'),
);
viewMethods.measureInWindow.mockImplementation((tell: (...place: number[]) => void) =>
  tell(200, 300, 48, 48),
);

beforeEach(() => {
  resetDevice();
  // Its work would go on, as it does after a window has closed.
  changeAccount(null);
  faults.clear();
});

afterEach(async () => {
  // A closed window lets go out what its screens still send.
  await settle();
  dropSockets();
  expect([...faults]).toEqual([]);
});

// The app has opened new ones since. Its timers have ended, so these are the last.
afterAll(dropSockets);

async function turn() {
  await new Promise((resolve) => setTimeout(resolve, 20));
  if (screen.isDetached) return;
  for (const view of [screen.toJSON() ?? []].flat()) judge(view);
}

/** Lets the app work until the server has nothing left to say. */
export async function settle() {
  for (let calm = 0; calm < 3; calm = device.openCalls > 0 ? 0 : calm + 1) await turn();
}

const shownTexts = () =>
  screen.queryAllByText(/./).map(({ props }) =>
    [props.children]
      .flat()
      .filter((child) => typeof child === 'string')
      .join(''),
  );

/** Lets the app work until `look` gives something. */
export async function until<T>(look: () => T, what = String(look)): Promise<NonNullable<T>> {
  for (const end = performance.now() + PATIENCE; performance.now() < end && faults.size === 0; await turn()) {
    const found = look();
    if (found) return found;
  }
  throw new Error(`Waited in vain for ${what}. The screen says: ${shownTexts().join(' · ').slice(0, 1500)}`);
}

/** Starts the app, with whatever the device holds. Stores in modules outlive this. */
export async function start(address = '/') {
  if (!screen.isDetached) screen.unmount();
  render(<ExpoRoot context={routes} location={address} />);
  // Real timers and real answers, which no `act` could wrap.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false });
  await until(() => screen.queryAllByText(/./)[0], 'the first screen');
  await settle();
}

/** Closes the window, as a swipe among the recent apps does, and opens another. The code runs on as it was. */
export async function reopen() {
  await comeToFront(false);
  device.isOpen = false;
  screen.unmount();
  await turn();
  Object.assign(device, { isOpen: true, secured: false });
  await comeToFront(true);
  await start();
}

/** Signs a person in without the screen. `request` then calls the server as them, to find the ids of their things. */
export async function signIn(username: string, { locale = 'en' } = {}) {
  const { user } = await request<{ user: { id: string } }>('/api/auth/sign-in/username', {
    method: 'POST',
    body: { username, password: PASSWORD },
  });
  await setItem('zemb.shell-tour.seen', '1');
  await setItem(accountKey(user.id), JSON.stringify({ version: 1, locale }));
  const settings = { locale: locale === 'ar' ? 'ar-SA' : 'en' };
  await request('/api/mobile/preferences', { method: 'POST', body: { settings } });
}

/** Starts the app at an address, signed in as a demo person. */
export async function openAs(username: string, address = '/', visit?: { locale: 'en' | 'ar' }) {
  await signIn(username, visit);
  await start(address);
}

/** Opens another screen of the running app. */
export async function go(address: string) {
  router.push(address as Href);
  await settle();
}

type Name = string | RegExp;

type View = typeof screen.root;

/** What was looked for in the last drawing: most waits are for the server, and would search the same one many times. */
const found = { in: 0, views: new Map<Name, View | undefined>() };

export function shown(name: Name) {
  const { drawings } = device;
  if (found.in !== drawings) Object.assign(found, { in: drawings, views: new Map() });
  if (!found.views.has(name))
    found.views.set(name, screen.queryAllByLabelText(name).at(-1) ?? screen.queryAllByText(name).at(-1));
  return found.views.get(name);
}

/** Waits for a text, or for something with that label. Of several it gives the last, which lies on top. */
export const see = (name: Name) => until(() => shown(name), String(name));

/** A list holds its rows a moment before it shows them and lets them be touched. */
const takesTouches = (view: View | null): boolean =>
  !view || (view.props.pointerEvents !== 'none' && takesTouches(view.parent));

export async function pressFound(find: () => View | undefined, what = String(find)) {
  const touchable = () => [find()].find((view) => view && takesTouches(view));
  fireEvent.press(await until(touchable, `${what} to take touches`));
  await settle();
}

export async function press(name: Name) {
  const control = () =>
    screen.queryAllByRole(/button|tab|link|radio|switch|checkbox|menuitem/, { name }).at(-1);
  await see(name);
  await pressFound(() => control() ?? shown(name), String(name));
}

/** Puts a text into the field with this label or placeholder. */
export async function type(name: Name, text: string) {
  const field = () =>
    [...screen.queryAllByLabelText(name), ...screen.queryAllByPlaceholderText(name)].findLast(
      (view) => String(view.type) === 'TextInput',
    );
  fireEvent.changeText(await until(field, `the field ${name}`), text);
  await settle();
}
