package app.zemb.kdl;

import android.app.Activity;
import android.content.BroadcastReceiver;
import android.content.ClipDescription;
import android.content.ClipboardManager;
import android.content.Context;
import android.content.Intent;
import android.content.IntentFilter;
import android.graphics.Bitmap;
import android.graphics.Canvas;
import android.graphics.Color;
import android.graphics.Paint;
import android.graphics.Rect;
import android.graphics.Typeface;
import android.media.AudioManager;
import android.os.Build;
import android.os.PowerManager;
import android.util.DisplayMetrics;
import android.util.TypedValue;
import android.view.View;
import android.view.Window;
import android.view.WindowManager;
import android.view.textclassifier.TextClassifier;
import androidx.appcompat.app.AppCompatDelegate;
import androidx.core.graphics.ColorUtils;
import androidx.core.view.WindowCompat;
import com.facebook.react.bridge.Arguments;
import com.facebook.react.bridge.LifecycleEventListener;
import com.facebook.react.bridge.Promise;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.bridge.ReactContextBaseJavaModule;
import com.facebook.react.bridge.ReactMethod;
import com.facebook.react.bridge.UIManager;
import com.facebook.react.bridge.UiThreadUtil;
import com.facebook.react.common.assets.ReactFontManager;
import com.facebook.react.jstasks.HeadlessJsTaskConfig;
import com.facebook.react.jstasks.HeadlessJsTaskContext;
import com.facebook.react.uimanager.DisplayMetricsHolder;
import com.facebook.react.uimanager.PixelUtil;
import com.facebook.react.uimanager.UIManagerHelper;
import java.io.IOException;
import java.util.Collections;
import java.util.function.Consumer;

/**
 * What no library does for us. In `src/platform` see `system/staying`, `media/latePhotos`, `sharing/stageShare`,
 * `keys/PasteArea`, `imaging/reencode`, `window/phoneWindow`, `touch/ownSwipes`, `text/fontLoading`, `text/enlarged`,
 * `recorder`, `audio` and `unplugged` in `audio`, and `clipboard`, `screenshots` and `recordings` in `zembNative`.
 */
public final class ZembModule extends ReactContextBaseJavaModule implements LifecycleEventListener {
  private static final long LEAVING_MS = 20_000;
  /** In pixels. */
  private static final int SAMPLE = 32;

  private final BroadcastReceiver unplugged = new BroadcastReceiver() {
    @Override
    public void onReceive(Context context, Intent headphonesGone) {
      getReactApplicationContext().emitDeviceEvent("zembUnplugged");
    }
  };

  private final Consumer<Integer> recording = state -> {
    isRecorded = state == WindowManager.SCREEN_RECORDING_STATE_VISIBLE;
    getReactApplicationContext().emitDeviceEvent("zembRecording");
  };

  private final AudioManager.OnAudioFocusChangeListener speaking = change -> {
    if (change != AudioManager.AUDIOFOCUS_LOSS && change != AudioManager.AUDIOFOCUS_LOSS_TRANSIENT) return;
    getReactApplicationContext().emitDeviceEvent("zembSpokenOver");
  };

  private final PowerManager.WakeLock awake;
  private volatile boolean isRecorded;
  private Activity watched;

  ZembModule(ReactApplicationContext context) {
    super(context);
    awake =
        context
            .getSystemService(PowerManager.class)
            .newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "zemb:leaving");
    context.addLifecycleEventListener(this);
    context.addExtraWindowEventListener(LateKeyboard.IN_SHEETS);
    new Thread(() -> OldFiles.dropFetched(context.getCacheDir())).start();
    context.registerReceiver(unplugged, new IntentFilter(AudioManager.ACTION_AUDIO_BECOMING_NOISY));
    if (Build.VERSION.SDK_INT >= 35) {
      int now = windows().addScreenRecordingCallback(context.getMainExecutor(), recording);
      isRecorded = now == WindowManager.SCREEN_RECORDING_STATE_VISIBLE;
    }
  }

  private WindowManager windows() {
    return getReactApplicationContext().getSystemService(WindowManager.class);
  }

  @Override
  public void invalidate() {
    getReactApplicationContext().unregisterReceiver(unplugged);
    if (Build.VERSION.SDK_INT >= 35) windows().removeScreenRecordingCallback(recording);
  }

  @Override
  public String getName() {
    return "ZembDevice";
  }

  @ReactMethod
  public void stay(Promise promise) {
    try {
      ReactApplicationContext context = getReactApplicationContext();
      // The app is in front or the service runs, so there is no need to promise a notice: who breaks that promise by a
      // quick `leave` is ended.
      context.startService(new Intent(context, StandingService.class));
      Restart.follow(context, true);
      promise.resolve(null);
    } catch (RuntimeException failure) {
      promise.reject(failure);
    }
  }

  @ReactMethod
  public void leave(Promise promise) {
    ReactApplicationContext context = getReactApplicationContext();
    Restart.follow(context, false);
    context.stopService(new Intent(context, StandingService.class));
    promise.resolve(null);
  }

  @ReactMethod
  public void takeChoice(Promise promise) {
    promise.resolve(LateChoice.take(getReactApplicationContext().getContentResolver()));
  }

  /** Takes seconds, for which all other calls would wait. */
  @ReactMethod
  public void shrink(String photo, Promise promise) {
    new Thread(() -> promise.resolve(LargePhoto.shrunk(getReactApplicationContext(), photo))).start();
  }

  @ReactMethod
  public void copiedPhoto(String pasted, Promise promise) {
    try {
      promise.resolve(CopiedPhoto.of(getReactApplicationContext(), pasted));
    } catch (IOException | RuntimeException unreadable) {
      promise.resolve(null);
    }
  }

  /** The words that another app has shared along with images. */
  @ReactMethod
  public void sharedText(Promise promise) {
    Activity activity = getReactApplicationContext().getCurrentActivity();
    promise.resolve(activity == null ? null : activity.getIntent().getStringExtra(Intent.EXTRA_TEXT));
  }

  /** Also while the phone rings, and while the app itself has the voices of a table. */
  @ReactMethod(isBlockingSynchronousMethod = true)
  public boolean isInCall() {
    AudioManager audio = getReactApplicationContext().getSystemService(AudioManager.class);
    return audio.getMode() != AudioManager.MODE_NORMAL;
  }

  /** The music of other apps rests while somebody speaks into this one, or it would be heard in the recording. */
  @ReactMethod
  public void hushOthers(boolean wanted) {
    AudioManager audio = getReactApplicationContext().getSystemService(AudioManager.class);
    if (wanted) {
      audio.requestAudioFocus(
          speaking, AudioManager.STREAM_MUSIC, AudioManager.AUDIOFOCUS_GAIN_TRANSIENT_EXCLUSIVE);
    } else {
      audio.abandonAudioFocus(speaking);
    }
  }

  /**
   * Whether a link may have been copied. Later systems look themselves, and tell the person of every app that does: so a
   * password or a private line stays unread.
   */
  @ReactMethod(isBlockingSynchronousMethod = true)
  public boolean mayHaveCopiedLink() {
    if (Build.VERSION.SDK_INT < 31) return true;
    ClipDescription copied =
        getReactApplicationContext().getSystemService(ClipboardManager.class).getPrimaryClipDescription();
    if (copied == null) return false;
    return copied.getClassificationStatus() != ClipDescription.CLASSIFICATION_COMPLETE
        || copied.getConfidenceScore(TextClassifier.TYPE_URL) > 0;
  }

  /** Whether anything of the app can be seen in a recording that runs. */
  @ReactMethod(isBlockingSynchronousMethod = true)
  public boolean isRecorded() {
    return isRecorded;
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

  /** Makes the slanted face of a loaded font, for which texts would else take one of the system's fonts. */
  @ReactMethod(isBlockingSynchronousMethod = true)
  public boolean slant(String family) {
    ReactFontManager fonts = ReactFontManager.getInstance();
    Typeface upright = fonts.getTypeface(family, Typeface.NORMAL, getReactApplicationContext().getAssets());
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

  /** Android tells each window's activity of screenshots, and the app gets a new one when it was closed. */
  @Override
  public void onHostResume() {
    ReactApplicationContext context = getReactApplicationContext();
    new Thread(() -> OldFiles.dropGiven(context.getCacheDir())).start();
    Activity activity = context.getCurrentActivity();
    if (Build.VERSION.SDK_INT < 34 || activity == null || activity == watched) return;
    watched = activity;
    activity.registerScreenCaptureCallback(
        activity.getMainExecutor(), () -> context.emitDeviceEvent("zembScreenshot"));
  }

  /**
   * The code's timers stand still once the app is left, unless a task runs. With one they go on for a moment, also when
   * the app is left by switching the screen off, which would soon put the phone to sleep.
   */
  @Override
  public void onHostPause() {
    awake.acquire(LEAVING_MS);
    HeadlessJsTaskContext.getInstance(getReactApplicationContext())
        .startTask(new HeadlessJsTaskConfig("zemb.leaving", Arguments.createMap(), LEAVING_MS, true));
  }

  @Override
  public void onHostDestroy() {
    watched = null;
  }

  @ReactMethod
  public void addListener(String event) {}

  @ReactMethod
  public void removeListeners(double count) {}
}
