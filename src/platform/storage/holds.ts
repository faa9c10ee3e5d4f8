export { hold, isHeld } from './holdsHere';
