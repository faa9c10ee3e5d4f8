import { Art } from '@/platform/pictures/art';

const primes = require('../../../assets/marks/primes.png');
const idleHeart = require('../../../assets/marks/idleHeart.png');

/** The mark of the Primes member group. */
export const PrimesMark = ({ size }: { size: number }) => <Art source={primes} width={size} height={size} />;

/** Stands where no reaction has been chosen yet. */
export const IdleReactionMark = () => <Art source={idleHeart} width={14} height={14} />;
