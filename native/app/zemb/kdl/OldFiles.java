package app.zemb.kdl;

import java.io.File;
import java.util.Arrays;
import java.util.List;

/**
 * The libraries leave every photo, video and recording in the cache that they were given or have made. Android would clear
 * it only once the phone is full. What a post or message needs for longer lies somewhere else.
 */
final class OldFiles {
  private static final long DAY_MS = 24 * 60 * 60_000;
  private static final List<String> FOLDERS =
      Arrays.asList(
          "Audio", "Camera", "ImageManipulator", "ImagePicker", "VideoThumbnails", "incoming-shares", "scratch");
  /** Opened photos and recordings of chats, and a new version of the app: fetched again when they are missing. */
  private static final List<String> FETCHED = Arrays.asList("updates", "zemb-messages");
  /** The app's own fonts, which a library reads out of the cache at every start: at this very moment. */
  private static final String FONTS = "ExponentAsset-";

  private OldFiles() {}

  /** For the start of the app, when nothing of an earlier day is in use. The other folders see to themselves. */
  static void drop(File cache) {
    long now = System.currentTimeMillis();
    for (File each : inside(cache)) {
      String name = each.getName();
      if (each.isFile() && !name.startsWith(FONTS)) dropIfOld(each, now - 2 * DAY_MS);
      if (FOLDERS.contains(name)) for (File old : inside(each)) dropIfOld(old, now - 2 * DAY_MS);
      if (FETCHED.contains(name)) for (File old : inside(each)) dropIfOld(old, now - 30 * DAY_MS);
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
