/** A desktop shell around the app may listen for these two moments; on a phone there is none. */
export interface DesktopHost {
  ready(): void;
  signedOut(): void;
}

export const desktopHost = (): DesktopHost | undefined =>
  (globalThis as { zembDesktop?: DesktopHost }).zembDesktop;
