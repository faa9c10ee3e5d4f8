package app.zemb.kdl;

import android.content.ClipData;
import android.content.ContentResolver;
import android.content.Intent;
import android.net.Uri;
import com.facebook.react.bridge.Arguments;
import com.facebook.react.bridge.WritableArray;
import com.facebook.react.bridge.WritableMap;

/** What was last chosen in another app. If Android has ended this one meanwhile, nobody else is left to take it. */
final class LateChoice {
  private static Intent last;

  private LateChoice() {}

  static void keep(Intent result) {
    last = result;
  }

  /** Each file with its address and type, once. */
  static WritableArray take(ContentResolver resolver) {
    WritableArray files = Arguments.createArray();
    Intent result = last;
    last = null;
    if (result == null) return files;
    ClipData clip = result.getClipData();
    int count = clip == null ? 0 : clip.getItemCount();
    for (int index = 0; index < count; index++) add(files, resolver, clip.getItemAt(index).getUri());
    if (count == 0) add(files, resolver, result.getData());
    return files;
  }

  private static void add(WritableArray files, ContentResolver resolver, Uri uri) {
    String type = uri == null ? null : resolver.getType(uri);
    if (type == null) return;
    WritableMap file = Arguments.createMap();
    file.putString("uri", uri.toString());
    file.putString("mimeType", type);
    files.pushMap(file);
  }
}
