import Constants from 'expo-constants';
import { isSideLoadingEnabledAsync } from 'expo-device';
import { DownloadTask, File } from 'expo-file-system';
import { getFreeDiskStorageAsync } from 'expo-file-system/legacy';
import { ActivityAction, type IntentLauncherParams, startActivityAsync } from 'expo-intent-launcher';
import BlobUtil from 'react-native-blob-util';
import { abortOf } from '@/platform/network/abortOf';
import { NO_ROOM } from '@/platform/storage/noRoom';
import { apiLevel } from '@/platform/system/deviceInfo';
import { PACKAGE_TYPE, type Packages } from './updateTypes';

const GRANT_READ_PERMISSION = 1;
const TIME_TO_REFUSE = 500;
const BETWEEN_TRIES = 1000;

/** The system answers only when its screen closes again, but refuses at once. */
const open = (action: string, params: IntentLauncherParams) =>
  new Promise<void>((resolve, reject) => {
    startActivityAsync(action, params).then(() => resolve(), reject);
    setTimeout(resolve, TIME_TO_REFUSE);
  });

export const packages: Packages = {
  async checkRoom(bytes) {
    if ((await getFreeDiskStorageAsync()) < bytes) throw new Error(NO_ROOM);
  },
  async download(url, to, onBytes, signal) {
    const file = new File(to);
    const onProgress = ({ bytesWritten }: { bytesWritten: number }) => onBytes(bytesWritten);
    const options = { onProgress, signal };
    const begin = () => File.createDownloadTask(url, file, options).downloadAsync();
    const goOn = () => {
      const arrived = { url, fileUri: to, isDirectory: false, resumeData: `${file.size}` };
      return DownloadTask.fromSavable(arrived, options).resumeAsync();
    };
    /** On a line that breaks now and then, nobody would ever have the whole of it at the first try. */
    const fetchAll = (): Promise<unknown> =>
      (file.size > 0 ? goOn : begin)().catch(async (failure) => {
        // Where nothing has come there is no file, and so no size.
        if (signal.aborted || !file.size) throw failure;
        await new Promise<void>((resolve) => setTimeout(resolve, BETWEEN_TRIES));
        return fetchAll();
      });
    // Told to stop in the middle of a piece, the library may never answer.
    const stopped = new Promise<never>((_, reject) =>
      signal.addEventListener('abort', () => reject(abortOf(signal))),
    );
    await Promise.race([fetchAll(), stopped]);
  },
  measure: async (uri) => ({
    bytes: new File(uri).size,
    // On another thread, and without the file in memory: in script this would take many seconds.
    sha256: await BlobUtil.fs.hash(decodeURI(uri.replace('file://', '')), 'sha256'),
  }),
  // Before Android 8 there is no page where an app is allowed to: the installer itself asks.
  canInstall: async () => apiLevel < 26 || isSideLoadingEnabledAsync().catch(() => false),
  askToInstall: () =>
    open(ActivityAction.MANAGE_UNKNOWN_APP_SOURCES, {
      data: `package:${Constants.expoConfig?.android?.package}`,
    }),
  install: (uri) =>
    open('android.intent.action.VIEW', {
      data: new File(uri).contentUri,
      type: PACKAGE_TYPE,
      flags: GRANT_READ_PERMISSION,
    }),
};
