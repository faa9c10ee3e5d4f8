export { Discover as default } from '@/watching/discover/Discover';
