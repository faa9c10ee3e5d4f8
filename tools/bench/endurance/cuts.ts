// Trouble at the worst moments: around the request that a press sends.
import { setTimeout as sleep } from 'node:timers/promises';
import { expect, type Locator, type Page, type Route } from '@playwright/test';
import type { Server } from '../../../tests/server';

/** How often each comes; a server takes seconds to start again. */
const CUTS = { connection: 0.8, reload: 0.15, server: 0.05 };
type Cut = keyof typeof CUTS;
/** A server that is killed again as soon as it is up would look like an app that does not recover. */
const SERVER_LIVES_MS = 15_000;

export interface Outcome {
  /** The app was given the server's yes. */
  acknowledged: boolean;
  reloaded: boolean;
}

export interface Place {
  address: string;
  /** Leads on from the address, if need be. */
  way?: Locator;
  /** Shows only there. */
  ready: Locator;
}

export class Trouble {
  readonly made: Record<Cut, number> = { connection: 0, reload: 0, server: 0 };
  /** Waits while the server is starting again. */
  serverIsUp = Promise.resolve();
  private sparedUntil = 0;

  /** How many cuts are still to come. */
  left = 0;

  constructor(private readonly server: Server) {}

  get isOver() {
    return this.left === 0;
  }

  /** Starts the app at a place, as somebody would who tries until it is there. */
  open({ address, way, ready }: Place) {
    return expect(async () => {
      await this.serverIsUp;
      await ready.page().goto(address);
      await way?.click();
      await ready.waitFor();
    }).toPass({ timeout: 180_000 });
  }

  /**
   * Presses a button that sends to `path` a body `holding` some text. Mostly a cut follows: before the request leaves, while the server has it,
   * when only its answer is missing, or just after the answer. After a reload the app is at `place`.
   */
  async press(button: Locator, path: string, place: Place, holding = ''): Promise<Outcome> {
    const page = button.page();
    let hand: ((route: Route) => void) | undefined;
    const caught = new Promise<Route>((resolve) => {
      hand = resolve;
    });
    await page.route(path, (route) => {
      const isMeant =
        route.request().method() !== 'GET' && (route.request().postData() ?? '').includes(holding);
      if (!hand || !isMeant) return route.fallback();
      hand(route);
      hand = undefined;
    });
    try {
      await button.click();
      const route = await Promise.race([caught, sleep(10_000)]);
      return route ? await this.disturb(page, route, place) : { acknowledged: false, reloaded: false };
    } finally {
      await page.unroute(path);
    }
  }

  private async disturb(page: Page, route: Route, place: Place): Promise<Outcome> {
    const cut = this.draw();
    const moment = cut ? pick(['before', 'during', 'unanswered', 'after']) : 'after';
    const sent = moment === 'before' ? undefined : route.fetch().catch(() => undefined);
    const response = await (moment === 'during' ? sleep(Math.random() * 10, undefined) : sent);
    const isAnswered = response && moment === 'after';
    if (isAnswered) await route.fulfill({ response });

    if (cut === 'server') await this.killServer();
    if (cut === 'connection') await page.context().setOffline(true);
    // A page that reloads never learns what became of its request.
    if (cut === 'reload') await this.open(place);
    if (!isAnswered) await route.abort('connectionreset').catch(() => {});
    if (cut === 'connection') await sleep(Math.random() * 600).then(() => page.context().setOffline(false));
    await sent;
    return { acknowledged: Boolean(isAnswered && response.ok()), reloaded: cut === 'reload' };
  }

  private draw(): Cut | undefined {
    if (this.isOver || Math.random() < 0.1) return undefined;
    const from = Date.now() < this.sparedUntil ? CUTS.server : 0;
    const lot = from + Math.random() * (1 - from);
    const cut = lot < CUTS.server ? 'server' : lot < CUTS.server + CUTS.reload ? 'reload' : 'connection';
    if (cut === 'server') this.sparedUntil = Infinity;
    this.left -= 1;
    this.made[cut] += 1;
    return cut;
  }

  private async killServer() {
    this.serverIsUp = this.server.stop('SIGKILL').then(() => this.server.start());
    await this.serverIsUp;
    this.sparedUntil = Date.now() + SERVER_LIVES_MS;
  }
}

export const pick = <T>(choices: readonly T[]): T => choices[Math.floor(Math.random() * choices.length)];
