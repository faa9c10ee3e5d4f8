// The device layer keeps state too and imports nothing above it, so the store is made there.
export { createStore, type Store } from '@/platform/system/store';
