/** Towns that a rounded position is told apart by. Far from all of them, nothing is said. */
const CITIES: [name: string, latitude: number, longitude: number][] = [
  ['Riyadh', 24.71, 46.68],
  ['Jeddah', 21.49, 39.19],
  ['Makkah', 21.39, 39.86],
  ['Madinah', 24.47, 39.61],
  ['Dammam', 26.42, 50.09],
  ['Abha', 18.22, 42.5],
  ['Tabuk', 28.38, 36.57],
  ['Kuwait City', 29.38, 47.99],
  ['Manama', 26.22, 50.59],
  ['Doha', 25.29, 51.53],
  ['Dubai', 25.2, 55.27],
  ['Abu Dhabi', 24.45, 54.38],
  ['Muscat', 23.59, 58.41],
  ['Amman', 31.95, 35.93],
  ['Beirut', 33.89, 35.5],
  ['Cairo', 30.04, 31.24],
  ['Istanbul', 41.01, 28.98],
  ['London', 51.51, -0.13],
  ['Paris', 48.86, 2.35],
  ['Berlin', 52.52, 13.4],
  ['Madrid', 40.42, -3.7],
  ['New York', 40.71, -74.01],
  ['Toronto', 43.65, -79.38],
  ['Tokyo', 35.68, 139.69],
];

/**
 * The limit itself still counts as near. Circles this wide overlap: Jeddah and Makkah lie about 70
 * km apart, so a position between them can be near both, and nearestCity must compare distances
 * instead of taking the first hit.
 */
const NEAR_KM = 80;

/** Distance over the globe in kilometres. */
export function distance(
  latitude: number,
  longitude: number,
  toLatitude: number,
  toLongitude: number,
): number {
  const radians = Math.PI / 180;
  const height = Math.sin(((toLatitude - latitude) * radians) / 2) ** 2;
  const width = Math.sin(((toLongitude - longitude) * radians) / 2) ** 2;
  // The haversine formula: 0 for the same point, 1 for opposite ends of the globe. 12742 is the
  // earth's mean diameter in kilometres.
  const share = height + Math.cos(latitude * radians) * Math.cos(toLatitude * radians) * width;
  return 12742 * Math.asin(Math.sqrt(share));
}

export function nearestCity(latitude: number, longitude: number): string | undefined {
  // `map` makes a new array, so sorting leaves CITIES in its order. The list is never empty, so
  // there is always a nearest.
  const [nearest] = CITIES.map(([name, ...place]) => ({
    name,
    far: distance(latitude, longitude, ...place),
  })).sort((one, other) => one.far - other.far);
  return nearest.far <= NEAR_KM ? nearest.name : undefined;
}
