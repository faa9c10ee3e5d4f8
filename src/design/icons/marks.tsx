import { Image } from 'react-native';

const primes = require('../../../assets/marks/primes.png');
const idleHeart = require('../../../assets/marks/idleHeart.png');

/** The mark of the Primes member group. */
export const PrimesMark = ({ size }: { size: number }) => (
  <Image accessible={false} resizeMode="contain" source={primes} style={{ width: size, height: size }} />
);

/** Stands where no reaction has been chosen yet. */
export const IdleReactionMark = () => (
  <Image accessible={false} resizeMode="contain" source={idleHeart} style={{ width: 14, height: 14 }} />
);
