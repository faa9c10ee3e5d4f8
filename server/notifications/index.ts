import type { Area } from '../base/house';
import { tables } from './notify';

export const notifications: Area = { tables };
