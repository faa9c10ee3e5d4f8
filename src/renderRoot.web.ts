// In the browser this takes the place of the router's own beginning (tools/web/libraries.cjs). That one draws the app in
// small steps, with empty frames between them, and before there is anything to show.
import type { ComponentType } from 'react';
import { AppRegistry } from 'react-native';
import { feedRead } from './ahead';
import { wait } from './core/time/wait';
import { restoreDesign } from './design/publication/refresh';

/** No start waits longer than this for the device's files. */
const PATIENCE_MS = 400;

export async function renderRootComponent(App: ComponentType): Promise<void> {
  await Promise.race([Promise.all([feedRead, restoreDesign()]), wait(PATIENCE_MS)]);
  AppRegistry.registerComponent('main', () => App);
  AppRegistry.runApplication('main', { rootTag: document.getElementById('root') });
}
