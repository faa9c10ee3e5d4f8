import type { House } from '../base/house';
import { seedPeople } from './people';

/** Fills an empty store with people who have been here for a few days; each area adds what they did there. */
export function seedDemo(house: House): Promise<void> {
  return house.store.transaction(async () => {
    const ids = await seedPeople(house);
    for (const area of house.areas) await area.demo?.(house, ids);
  });
}
