package app.zemb.kdl;

import android.content.ClipData;
import android.content.ClipDescription;
import android.content.ClipboardManager;
import android.content.ContentResolver;
import android.content.Context;
import android.graphics.BitmapFactory;
import android.media.ExifInterface;
import android.net.Uri;
import android.util.Size;
import java.io.IOException;
import java.io.InputStream;

/**
 * A pasted photo as it was copied. The library for pastes writes it anew and forgets which side is up. Pictures come from the
 * keyboard as well, so the one in the clipboard is known by its size, and by having been turned: no sticker was.
 */
final class CopiedPhoto {
  private CopiedPhoto() {}

  static String of(Context context, String pasted) throws IOException {
    ClipboardManager clipboard = context.getSystemService(ClipboardManager.class);
    ClipDescription kinds = clipboard.getPrimaryClipDescription();
    // The system tells the person of every app that reads on.
    if (kinds == null || !kinds.hasMimeType("image/*")) return null;
    ClipData copied = clipboard.getPrimaryClip();
    Size size = sizeOf(Uri.parse(pasted), context.getContentResolver());
    for (int index = 0; copied != null && index < copied.getItemCount(); index++) {
      Uri uri = copied.getItemAt(index).getUri();
      if (uri == null || !sizeOf(uri, context.getContentResolver()).equals(size)) continue;
      try (InputStream content = context.getContentResolver().openInputStream(uri)) {
        int turn = new ExifInterface(content).getAttributeInt(ExifInterface.TAG_ORIENTATION, 0);
        if (turn > ExifInterface.ORIENTATION_NORMAL) return uri.toString();
      }
    }
    return null;
  }

  static Size sizeOf(Uri photo, ContentResolver resolver) throws IOException {
    BitmapFactory.Options options = new BitmapFactory.Options();
    options.inJustDecodeBounds = true;
    try (InputStream content = resolver.openInputStream(photo)) {
      BitmapFactory.decodeStream(content, null, options);
    }
    return new Size(options.outWidth, options.outHeight);
  }
}
