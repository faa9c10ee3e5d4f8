package app.zemb.kdl;

import java.io.File;
import java.util.Arrays;
import java.util.List;

/**
 * The libraries leave every photo, video and recording in the cache that they were given or have made. Android would clear
 * it only once the phone is full. What a post or message needs for longer lies somewhere else.
 */
final class OldFiles {
  private static final long LIFETIME_MS = 2 * 24 * 60 * 60_000;
  private static final List<String> FOLDERS =
      Arrays.asList(
          "Audio", "Camera", "ImageManipulator", "ImagePicker", "VideoThumbnails", "incoming-shares", "scratch");

  private OldFiles() {}

  /** For the start of the app, when nothing of an earlier day is in use. The other folders see to themselves. */
  static void drop(File cache) {
    long oldest = System.currentTimeMillis() - LIFETIME_MS;
    for (File each : inside(cache)) {
      if (each.isFile()) dropIfOld(each, oldest);
      else if (FOLDERS.contains(each.getName())) for (File old : inside(each)) dropIfOld(old, oldest);
    }
  }

  private static void dropIfOld(File file, long oldest) {
    if (file.lastModified() >= oldest) return;
    for (File each : inside(file)) each.delete();
    file.delete();
  }

  private static File[] inside(File folder) {
    File[] files = folder.listFiles();
    return files == null ? new File[0] : files;
  }
}
