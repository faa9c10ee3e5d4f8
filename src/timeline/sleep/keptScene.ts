import { isBlackSheep } from '@/design/art/moon';
import { buildScene, type FlockScene, MAX_ANIMATED_SHEEP, type SceneLayout } from './flockScene';
import { type SceneFigure, sceneFigures } from './sceneFigures';

export interface KeptScene {
  scene: FlockScene;
  layout: SceneLayout;
  /** The scene reads them as it grows. */
  colours: boolean[];
  count: number;
  figures: SceneFigure[];
}

/**
 * The scene for a flock: the one at play as long as it only gains figures, else a new one. A scene loses nobody, and
 * nobody in it changes colour.
 */
export function keepScene(
  held: KeptScene | undefined,
  count: number,
  layout: SceneLayout,
  colours: readonly boolean[],
): KeptScene {
  const staysTrue =
    held !== undefined &&
    held.layout === layout &&
    held.count <= count &&
    Array.from({ length: held.scene.count() }).every(
      (_, i) => isBlackSheep(i, held.colours) === isBlackSheep(i, colours),
    );
  let kept = held;
  if (!kept || !staysTrue) {
    const own = [...colours];
    kept = { scene: buildScene(layout, own), layout, colours: own, count: 0, figures: [] };
  }
  if (count === kept.count) return kept;
  kept.colours.splice(0, kept.colours.length, ...colours);
  kept.scene.grow(Math.min(count, MAX_ANIMATED_SHEEP));
  kept.count = count;
  kept.figures = sceneFigures(kept.scene, layout, kept.colours);
  return kept;
}
