// Proves that the phone's bundle builds, and that it runs up to where React Native asks for the app.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createContext, runInContext } from 'node:vm';
import { buildAndroid, root } from './setup.mjs';

/** Stands for whatever is native: all that it holds, answers or makes is another of its kind. */
const anything = (known = {}) =>
  new Proxy(function native() {}, {
    get(_native, name) {
      if (name === Symbol.toPrimitive) return () => 'file:///app';
      return name in known || typeof name === 'symbol' ? known[name] : anything();
    },
    apply: () => anything(),
    construct: () => anything(),
  });

buildAndroid();

const modules = anything({ EXDevLauncher: undefined });
const callable = {};
const phone = createContext({
  TextEncoder,
  setTimeout() {},
  clearTimeout() {},
  expo: { modules },
  nativeFabricUIManager: anything(),
  nativeModuleProxy: modules,
  __reanimatedModuleProxy: anything(),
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
if (!callable.AppRegistry().getAppKeys().includes('main')) throw new Error('The bundle registers no app.');
