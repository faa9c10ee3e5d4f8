export * from './Memorial';
export * from './MourningBand';
export * from './memorialAvatars';
export * from './prayerCards';
export * from './SealMark';
export * from './seals';
