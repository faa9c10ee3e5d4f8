import { clock, MINUTE } from '../base/clock';
import type { Area, House } from '../base/house';
import { tables, tellOfArrivals } from './arrivals';
import { beginBirthdays, tellOfBirthdays } from './birthdays';
import { announcePrayers } from './ramadan';

/**
 * What a day brings by itself. Each of them looks at what has been told already, so a restart, a second server or a
 * clock that was set tells nothing twice.
 */
export async function lookAtTheClock(house: House): Promise<void> {
  const { store } = house;
  await beginBirthdays(store);
  await tellOfBirthdays(house);
  await tellOfArrivals(store);
  await announcePrayers(store);
}

export const occasions: Area = {
  tables,
  start: (house) => clock.every(MINUTE, () => lookAtTheClock(house)),
};
