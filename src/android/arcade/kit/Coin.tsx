/*
 * Draws the bundled coin picture as a square of any size.
 */
import { Art } from '@/platform/pictures/art';

const picture = require('../../../../assets/arcade/zemb-coin.png');

export const Coin = ({ size }: { size: number }) => <Art source={picture} width={size} height={size} />;
