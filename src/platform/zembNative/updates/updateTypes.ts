export type UpdateChannel = 'stable' | 'beta';

/** The installed build, and the package that is downloaded, checked and waiting to be installed. */
export interface AppUpdateInfo {
  versionName: string;
  versionCode: number;
  /** 0 when no package waits. */
  readyVersionCode: number;
  readyChannel: UpdateChannel | '';
  readySha256: string;
  /** Whether the system lets the app install packages. */
  canInstall: boolean;
}

export const PACKAGE_TYPE = 'application/vnd.android.package-archive';

/** What phone and browser do differently with a package. */
export interface Packages {
  /** Fails where the device has no room for one of so many bytes. */
  checkRoom(bytes: number): Promise<void>;
  /** `onBytes` is told how many have arrived so far. */
  download(url: string, to: string, onBytes: (count: number) => void, signal: AbortSignal): Promise<void>;
  measure(uri: string): Promise<{ bytes: number; sha256: string }>;
  canInstall(): Promise<boolean>;
  /** Opens the system's page where installing is allowed. */
  askToInstall(): Promise<void>;
  install(uri: string): Promise<void>;
}
