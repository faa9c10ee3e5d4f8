import { keepReady } from '@/platform/system/laterScripts';

export { HomeScreen as default } from '@/timeline/shell/HomeShell';

keepReady(() => import('./composer'));
