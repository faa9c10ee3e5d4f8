// Proves that the phone's bundle builds, and that it starts: whoever is signed in sees the timeline.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createContext, runInContext } from 'node:vm';
import { buildAndroid, root } from './setup.mjs';

const FIRST_TEXT = 'Search your timeline';
const PATIENCE_MS = 60_000;

/** Stands for whatever is native: all that it holds, answers or makes is another of its kind. */
const anything = (known = {}) =>
  new Proxy(function native() {}, {
    get(_native, name) {
      if (name === Symbol.toPrimitive) return () => 'file:///app';
      // Else whoever awaits it would wait for ever.
      if (name === 'then') return undefined;
      return name in known || typeof name === 'symbol' ? known[name] : anything();
    },
    apply: () => anything(),
    construct: () => anything(),
  });

const secrets = {
  'zemb.native.mark': 'first',
  'zemb.session.verified': JSON.stringify({ userId: 'noura', session: 'first' }),
};
const readSecret = (key) => secrets[key] ?? null;
const modules = anything({
  EXDevLauncher: undefined,
  ExpoUI: undefined,
  ExpoSecureStore: anything({ getValueWithKeyAsync: readSecret, getValueWithKeySync: readSecret }),
  ExponentConstants: {
    executionEnvironment: 'bare',
    manifest: JSON.stringify({ scheme: 'zemb', slug: 'zemb', extra: { origin: 'http://localhost' } }),
  },
  IntentAndroid: anything({ getInitialURL: async () => null }),
  NativeMicrotasksCxx: { queueMicrotask: (work) => queueMicrotask(work) },
});

/** React hands over its work in parts: each answers the next. */
const scheduler = anything({
  unstable_now: () => performance.now(),
  unstable_shouldYield: () => false,
  unstable_scheduleCallback(_priority, work) {
    setImmediate(() => {
      for (let next = work; typeof next === 'function'; ) next = next(false);
    });
  },
});

let tell;
const views = anything({
  registerEventHandler(handler) {
    tell = handler;
  },
  createNode(_tag, name, _root, props, view) {
    // Nothing is drawn before the phone has said how much of its screen is free.
    const measures = {
      insets: { top: 24, right: 0, bottom: 24, left: 0 },
      frame: { width: 390, height: 844 },
    };
    if (name === 'RNCSafeAreaProvider') setTimeout(() => tell(view, 'topInsetsChange', measures));
    if (props?.text === FIRST_TEXT) process.exit(0);
    return anything();
  },
});

buildAndroid();

const callable = {};
const phone = createContext({
  TextEncoder,
  performance,
  setTimeout,
  clearTimeout,
  setInterval,
  setImmediate,
  requestAnimationFrame: (draw) => setTimeout(draw, 16),
  nativeRuntimeScheduler: scheduler,
  expo: { modules, getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }) },
  nativeFabricUIManager: views,
  nativeModuleProxy: modules,
  __reanimatedModuleProxy: anything({ getSettledUpdates: () => [] }),
  __workletsModuleProxy: anything(),
  RN$Bridgeless: true,
  RN$LegacyInterop_UIManager_getConstants: anything(),
  RN$registerCallableModule: (name, make) => Object.assign(callable, { [name]: make }),
  RN$handleException(failure) {
    throw failure;
  },
});
const bases = ['EventEmitter', 'NativeModule', 'SharedObject', 'SharedRef'];
const classes = bases.map((name) => `expo.${name} = class { addListener() {} };`);
runInContext(`global = this; ${classes.join('')}`, phone);
const folder = join(root, 'dist/android/_expo/static/js/android');
for (const file of readdirSync(folder)) runInContext(readFileSync(join(folder, file), 'utf8'), phone);
callable.AppRegistry().runApplication('main', { rootTag: 1 });
setTimeout(() => {
  throw new Error('The bundle draws no timeline.');
}, PATIENCE_MS);
