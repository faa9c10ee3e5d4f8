export { freed, hold, isHeld } from './holdsHere';
