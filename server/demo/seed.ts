import type { House } from '../house';
import { seedPeople } from './people';

export async function seedDemo(house: House): Promise<void> {
  await seedPeople(house);
}
