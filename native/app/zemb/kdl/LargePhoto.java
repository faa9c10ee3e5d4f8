package app.zemb.kdl;

import android.content.Context;
import android.graphics.Bitmap;
import android.graphics.BitmapFactory;
import android.graphics.ImageDecoder;
import android.net.Uri;
import android.os.Build;
import android.util.Size;
import java.io.File;
import java.io.FileOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.util.UUID;

/**
 * The libraries open a photo whole and on the graphics chip: 200 megapixels take 800 MB, and many chips take no side as long
 * as a panorama's. Such a one is first read at the size of an ordinary photo. So is one with ten bits a colour, of which
 * not every Android can write a JPEG file: it would be empty.
 */
final class LargePhoto {
  private static final double LARGE = 25e6;
  private static final double ORDINARY = 12e6;
  private static final double LONGEST_SIDE = 8192;

  private LargePhoto() {}

  /** The address of a smaller copy, upright; null for an ordinary photo, or that whoever opens it next will refuse. */
  static String shrunk(Context context, String photo) {
    try {
      return shrink(context, photo);
    } catch (IOException | RuntimeException | OutOfMemoryError unreadable) {
      return null;
    }
  }

  private static String shrink(Context context, String large) throws IOException {
    Uri uri = Uri.parse(large);
    BitmapFactory.Options found = look(uri, context);
    double pixels = (double) found.outWidth * found.outHeight;
    double side = Math.max(found.outWidth, found.outHeight);
    boolean isDeep = Build.VERSION.SDK_INT >= 33 && found.outConfig == Bitmap.Config.RGBA_1010102;
    if (Build.VERSION.SDK_INT < 28 || (pixels <= LARGE && side <= LONGEST_SIDE && !isDeep)) return null;
    double scale = Math.min(1, Math.min(Math.sqrt(ORDINARY / pixels), LONGEST_SIDE / side));
    Bitmap photo =
        ImageDecoder.decodeBitmap(
            ImageDecoder.createSource(context.getContentResolver(), uri),
            (decoder, info, source) -> {
              Size upright = info.getSize();
              decoder.setAllocator(ImageDecoder.ALLOCATOR_SOFTWARE);
              decoder.setTargetSize((int) (upright.getWidth() * scale), (int) (upright.getHeight() * scale));
            });
    if (isDeep) photo = photo.copy(Bitmap.Config.ARGB_8888, false);
    File copy = new File(context.getCacheDir(), UUID.randomUUID() + ".photo");
    try (OutputStream content = new FileOutputStream(copy)) {
      photo.compress(photo.hasAlpha() ? Bitmap.CompressFormat.PNG : Bitmap.CompressFormat.JPEG, 95, content);
    }
    photo.recycle();
    return Uri.fromFile(copy).toString();
  }

  private static BitmapFactory.Options look(Uri photo, Context context) throws IOException {
    BitmapFactory.Options options = new BitmapFactory.Options();
    options.inJustDecodeBounds = true;
    try (InputStream content = context.getContentResolver().openInputStream(photo)) {
      BitmapFactory.decodeStream(content, null, options);
    }
    return options;
  }
}
