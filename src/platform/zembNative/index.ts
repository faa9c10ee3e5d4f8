import { files } from '../storage/files';
import { deleteItem, setItem } from '../storage/secureStore';
import { protectedUnwatch, protectedWatch } from './captures';
import { attachRichMediaPaste, detachRichMediaPaste, screenshotUnwatch, screenshotWatch } from './chatEvents';
import { takeNewClipboardText } from './clipboard';
import { isLikelyDriving } from './driving';
import { addListener } from './events';
import { fcmToken, pushBatterySettings } from './messaging';
import { compressPhoto } from './photos';
import { pushHush, pushResume, pushStart, pushState, pushStop } from './push';
import { appUpdateInfo, downloadAppUpdate, installAppUpdate } from './updates/appUpdates';

const OWNER = 'zemb.native.owner';

/** The app's device services. Structured answers are JSON text, for `read` of ./answers. */
export const ZembNative = {
  compressPhoto,
  fcmToken,
  /** Records whose account token pushes belong to; null clears it. */
  fcmOwner: (owner: string | null): Promise<void> => (owner ? setItem(OWNER, owner) : deleteItem(OWNER)),
  appUpdateInfo,
  downloadAppUpdate,
  installAppUpdate,
  pushStart,
  pushState,
  pushResume,
  pushStop,
  pushHush,
  pushBatterySettings,
  /** Puts a finished file in place of an outbox record in one step. */
  commitQueuedPost: (temporary: string, record: string): Promise<void> => files.move(temporary, record),
  takeNewClipboardText,
  isLikelyDriving,
  protectedWatch,
  protectedUnwatch,
  screenshotWatch,
  screenshotUnwatch,
  attachRichMediaPaste,
  detachRichMediaPaste,
  addListener,
};
