// The device layer has caches too and imports nothing above it, so this is made there.
export { createRecent } from '@/platform/system/recent';
