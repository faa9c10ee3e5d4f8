export * from './Memorial';
export * from './MourningBand';
export * from './memorialAvatars';
export * from './SealMark';
export * from './seals';
