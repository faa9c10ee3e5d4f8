/*
 * Draws one chess piece as vector paths, scaled from a box of 100 by 100 to the size asked for.
 * The piece's two letters pick the colours and the outline, and three layers are laid over one
 * another: a wide edge, the fill, then the carved lines in the edge's colour. Outline and carvings
 * share coordinates, so changing one shape means checking the other.
 */
import { Path, Svg } from '@/platform/views/svg';
import type { PieceLetter } from '../chessRules';
import type { ChessPiece } from './chessSquares';

/** Outlines in a box of 100 by 100. */
const PIECE_PATHS: Record<PieceLetter, string> = {
  p: 'M50 20a12 12 0 0 0-7 21.7C39 43 36.5 45.5 36.5 49.5H44C43.5 60 40 67 33 73c-3.5 2.5-5 6-5 10v3h44v-3c0-4-1.5-7.5-5-10-7-6-10.5-13-11-23.5h7.5c0-4-2.5-6.5-6.5-7.8A12 12 0 0 0 50 20z',
  r: 'M27 17h10v9h8v-9h10v9h8v-9h10v19l-8 7 2 26 8 7v10H25V76l8-7 2-26-8-7z',
  n: 'M27 86v-6c0-3 2-5 5-6 1-12 14-17 17-29-4 3-9 4-13 6-3 2-4 7-8 7-5 0-11-4-11-9 0-4 7-12 10-19 2-4 6-7 10-9l-1-10 10 7 5-7 3 8c16 4 23 21 20 55 3 1 4 3 4 6v6z',
  b: 'M50 10a5 5 0 0 0-3 9C38 26 32 35 32 45c0 6 3 10 8 13l-4 2v5h7c-1 5-5 8-12 10-4 1-6 4-6 8v3h50v-3c0-4-2-7-6-8-7-2-11-5-12-10h7v-5l-4-2c5-3 8-7 8-13 0-10-6-19-15-26a5 5 0 0 0-3-9z',
  q: 'M25 86v-7l5-7-14-36a5 5 0 1 1 4-2l14 19-1-28a5 5 0 1 1 4-1l7 26 4-30a5 5 0 1 1 4 0l4 30 7-26a5 5 0 1 1 4 1l-1 28 14-19a5 5 0 1 1 4 2L70 72l5 7v7z',
  k: 'M47 8h6v6h6v6h-6v8c3 2 5 6 5 10 4-4 9-6 14-5 8 2 11 9 10 16-1 9-9 15-12 23l5 7v7H25v-7l5-7c-3-8-11-14-12-23-1-7 2-14 10-16 5-1 10 1 14 5 0-4 2-8 5-10v-8h-6v-6h6z',
};

/** The lines that are carved into a piece. */
const CARVINGS: Record<PieceLetter, string> = {
  p: 'M35 77h30',
  r: 'M35 38h30M34 74h32',
  n: 'M34 77h38M37 32l2-1M57 27c8 7 11 20 10 37',
  b: 'M57 33l-7 12M43 59h14',
  q: 'M34 69q16-5 32 0M32 78h36',
  k: 'M34 69q16-5 32 0M32 78h36M43 40l7 18 7-18',
};

/**
 * Each edge contrasts with its own fill, so a piece stays visible on light and dark squares.
 */
const LOOKS = {
  w: { fill: '#FAF7F0', edge: 'rgba(0,0,0,0.62)' },
  b: { fill: '#1F2129', edge: 'rgba(255,255,255,0.68)' },
};

export function Piece({ piece, size }: { piece: ChessPiece; size: number }) {
  // The first letter is the colour and the second the kind, so "wn" is a white knight. The cast is
  // not checked: a letter without an entry would leave the paths undefined. Half of the 4.8 edge
  // shows outside the fill, about 1.1 at a size of 46.
  const { fill, edge } = piece[0] === 'w' ? LOOKS.w : LOOKS.b;
  const kind = piece[1] as PieceLetter;
  return (
    <Svg width={size} height={size} viewBox="0 0 100 100">
      {/* The edge lies under the fill, which keeps the thin parts of a crown solid. */}
      <Path d={PIECE_PATHS[kind]} fill="none" stroke={edge} strokeWidth={4.8} strokeLinejoin="round" />
      <Path d={PIECE_PATHS[kind]} fill={fill} />
      <Path d={CARVINGS[kind]} fill="none" stroke={edge} strokeWidth={2.4} strokeLinecap="round" />
    </Svg>
  );
}
