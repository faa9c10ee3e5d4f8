import { invented } from './invented';
import type { Catalogue } from './title';

/** The one place that names the catalogue in use. */
export const catalogue: Catalogue = invented;
