package app.zemb.kdl;

import java.io.File;
import java.util.Arrays;
import java.util.List;

/** Android would clear the cache only once the phone is full. What a post or message needs for longer lies somewhere else. */
final class OldFiles {
  private static final long DAY_MS = 24 * 60 * 60_000;
  private static final List<String> FOLDERS =
      Arrays.asList(
          "Audio", "Camera", "ImageManipulator", "ImagePicker", "VideoThumbnails", "incoming-shares", "scratch");

  private OldFiles() {}

  /**
   * The libraries leave every photo, video and recording here that they were given or have made. This is for each return to
   * the app, which may run for weeks: nothing of an earlier week is in use.
   */
  static void dropGiven(File cache) {
    for (File each : inside(cache)) {
      if (each.isFile()) dropIfOld(each, 7);
      if (FOLDERS.contains(each.getName())) for (File old : inside(each)) dropIfOld(old, 7);
    }
  }

  /**
   * Opened photos and recordings of chats, and a new version of the app, are fetched again when they are missing. This is for
   * the start: an open chat names the files that it has found.
   */
  static void dropFetched(File cache) {
    for (String folder : Arrays.asList("updates", "zemb-messages")) {
      for (File old : inside(new File(cache, folder))) dropIfOld(old, 30);
    }
  }

  private static void dropIfOld(File file, int days) {
    if (file.lastModified() >= System.currentTimeMillis() - days * DAY_MS) return;
    for (File each : inside(file)) each.delete();
    file.delete();
  }

  private static File[] inside(File folder) {
    File[] files = folder.listFiles();
    return files == null ? new File[0] : files;
  }
}
