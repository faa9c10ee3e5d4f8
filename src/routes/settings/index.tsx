export { SettingsFailure as ErrorBoundary, SettingsHome as default } from '@/settings/home/SettingsHome';
