import type { Area } from '../base/house';
import { routes } from './uploads';

export const files: Area = { routes };
