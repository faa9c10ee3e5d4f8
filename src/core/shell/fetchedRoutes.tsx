// In the browser this takes the place of the router's own list of routes (tools/web/libraries.cjs).
import { ctx as routes } from 'expo-router/_ctx';
import type { ComponentType } from 'react';
import { lazyDoor } from './lazyDoor';
import { ScreenMissing } from './ScreenFailure';

interface Route {
  default: ComponentType<object>;
}

/** React remembers a failed download for good, so a screen that does not arrive gives way to one that goes on trying. */
function retried(path: string): Route {
  const door = lazyDoor<Route>(async () => routes(path));
  const retry = () => door.open().catch(() => {});
  return { default: door.piece('default', <ScreenMissing retry={retry} />) };
}

function open(path: string): Route | Promise<Route> {
  const found: Promise<Route> & { _result?: Route | Promise<Route> } = routes(path);
  // What the page has already is there at once.
  const route = found._result ?? found;
  return route instanceof Promise ? route.catch(() => retried(path)) : route;
}

export const ctx = Object.assign(open, routes);
