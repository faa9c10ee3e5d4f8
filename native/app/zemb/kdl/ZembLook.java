package app.zemb.kdl;

import android.app.Activity;
import android.graphics.Bitmap;
import android.graphics.Canvas;
import android.graphics.Color;
import android.graphics.Paint;
import android.graphics.Rect;
import android.graphics.Typeface;
import android.os.Build;
import android.util.DisplayMetrics;
import android.util.TypedValue;
import android.view.View;
import android.view.Window;
import androidx.appcompat.app.AppCompatDelegate;
import androidx.core.graphics.ColorUtils;
import androidx.core.view.WindowCompat;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.bridge.ReactContextBaseJavaModule;
import com.facebook.react.bridge.ReactMethod;
import com.facebook.react.bridge.UIManager;
import com.facebook.react.bridge.UiThreadUtil;
import com.facebook.react.common.assets.ReactFontManager;
import com.facebook.react.uimanager.DisplayMetricsHolder;
import com.facebook.react.uimanager.PixelUtil;
import com.facebook.react.uimanager.UIManagerHelper;
import java.util.Collections;

/**
 * How the phone draws the app's window and letters, and where swipes are the app's own. In `src/platform` see
 * `window/phoneWindow`, `text/fontLoading`, `text/enlarged` and `touch/ownSwipes`.
 */
public final class ZembLook extends ReactContextBaseJavaModule {
  /** In pixels. */
  private static final int SAMPLE = 32;

  ZembLook(ReactApplicationContext context) {
    super(context);
  }

  @Override
  public String getName() {
    return "ZembLook";
  }

  /**
   * Colours the window, which shows between two screens that move, and has the system's own buttons, dialogs and menus
   * follow the app's look instead of the phone's.
   */
  @ReactMethod
  public void wear(double paper) {
    int color = (int) paper;
    boolean isLight = ColorUtils.calculateLuminance(color) > 0.5;
    UiThreadUtil.runOnUiThread(
        () -> {
          Activity activity = getReactApplicationContext().getCurrentActivity();
          if (activity == null) return;
          AppCompatDelegate.setDefaultNightMode(
              isLight ? AppCompatDelegate.MODE_NIGHT_NO : AppCompatDelegate.MODE_NIGHT_YES);
          Window window = activity.getWindow();
          window.getDecorView().setBackgroundColor(color);
          WindowCompat.getInsetsController(window, window.getDecorView()).setAppearanceLightNavigationBars(isLight);
          // Later systems let the app shine through. Up to Android 7 the buttons on it are always white.
          boolean isBright = isLight && Build.VERSION.SDK_INT < 26;
          if (Build.VERSION.SDK_INT < 29) window.setNavigationBarColor(isBright ? Color.BLACK : color);
        });
  }

  /**
   * Makes both faces of a font: without the slanted one, texts would take one of the system's. It is read where it lies in the
   * app. The library for fonts copies each into the cache, which a nearly full phone clears again and again, and has no room
   * for once it is full.
   */
  @ReactMethod(isBlockingSynchronousMethod = true)
  public boolean loadFont(String family, String file) {
    ReactFontManager fonts = ReactFontManager.getInstance();
    Typeface upright = Typeface.createFromAsset(getReactApplicationContext().getAssets(), "fonts/" + file);
    fonts.setTypeface(family, Typeface.NORMAL, upright);
    fonts.setTypeface(family, Typeface.ITALIC, Typeface.create(upright, Typeface.ITALIC));
    return true;
  }

  /** Keeps the system's "back", which is a swipe from either edge, away from a view and from what lies beside it. */
  @ReactMethod
  public void ownSwipes(double tag) {
    if (Build.VERSION.SDK_INT < 29) return;
    ReactApplicationContext context = getReactApplicationContext();
    UiThreadUtil.runOnUiThread(
        () -> {
          UIManager views = UIManagerHelper.getUIManagerForReactTag(context, (int) tag);
          View board = views == null ? null : views.resolveView((int) tag);
          if (board == null) return;
          int width = board.getWidth();
          board.setSystemGestureExclusionRects(
              Collections.singletonList(new Rect(-width, 0, 2 * width, board.getHeight())));
        });
  }

  /** The points that letters of this size take on the screen. */
  @ReactMethod(isBlockingSynchronousMethod = true)
  public double enlarged(double size) {
    return PixelUtil.toDIPFromPixel(PixelUtil.toPixelFromSP(size));
  }

  /** The size whose letters take so many points. */
  @ReactMethod(isBlockingSynchronousMethod = true)
  public double sizeBefore(double points) {
    float pixels = PixelUtil.toPixelFromDIP(points);
    // React Native measures by these.
    DisplayMetrics display = DisplayMetricsHolder.getScreenDisplayMetrics();
    if (Build.VERSION.SDK_INT < 34) return pixels / display.scaledDensity;
    return TypedValue.deriveDimension(TypedValue.COMPLEX_UNIT_SP, pixels, display);
  }

  /** Whether a loaded font shows this text. Older phones leave out the coloured layers that an emoji may be made of. */
  @ReactMethod(isBlockingSynchronousMethod = true)
  public boolean shows(String text, String family) {
    Paint paint = new Paint();
    paint.setTextSize(SAMPLE);
    paint.setTypeface(
        ReactFontManager.getInstance()
            .getTypeface(family, Typeface.NORMAL, getReactApplicationContext().getAssets()));
    Bitmap empty = Bitmap.createBitmap(SAMPLE, SAMPLE, Bitmap.Config.ARGB_8888);
    Bitmap drawn = Bitmap.createBitmap(SAMPLE, SAMPLE, Bitmap.Config.ARGB_8888);
    new Canvas(drawn).drawText(text, 0, SAMPLE, paint);
    return !drawn.sameAs(empty);
  }
}
