package app.zemb.kdl;

import android.app.Activity;
import android.content.BroadcastReceiver;
import android.content.ClipDescription;
import android.content.ClipboardManager;
import android.content.Context;
import android.content.Intent;
import android.content.IntentFilter;
import android.media.AudioManager;
import android.os.Build;
import android.os.PowerManager;
import android.view.WindowManager;
import android.view.textclassifier.TextClassifier;
import com.facebook.react.bridge.Arguments;
import com.facebook.react.bridge.LifecycleEventListener;
import com.facebook.react.bridge.Promise;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.bridge.ReactContextBaseJavaModule;
import com.facebook.react.bridge.ReactMethod;
import com.facebook.react.jstasks.HeadlessJsTaskConfig;
import com.facebook.react.jstasks.HeadlessJsTaskContext;
import java.util.HashMap;
import java.util.Map;
import java.util.function.Consumer;

/**
 * What no library does for us. In `src/platform` see `system/staying`, `media/latePhotos`, `sharing/stageShare`,
 * `imaging/reencode`, `recorder`, `alone` and `unplugged` in `audio`, and `clipboard`, `screenshots` and
 * `recordings` in `zembNative`.
 */
public final class ZembModule extends ReactContextBaseJavaModule implements LifecycleEventListener {
  private static final long LEAVING_MS = 20_000;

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

  /** By what they listen to. */
  private final Map<String, AudioManager.OnAudioFocusChangeListener> listening = new HashMap<>();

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
    ReactApplicationContext context = getReactApplicationContext();
    // The app is in front or the service runs, so there is no need to promise a notice: who breaks that promise by a
    // quick `leave` is ended.
    context.startService(new Intent(context, StandingService.class));
    Restart.follow(context, true);
    promise.resolve(null);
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

  /**
   * The music of other apps rests while somebody speaks into this one, or it would be heard in the recording. False where
   * a call goes on: it keeps the microphone too, and this app would record silence.
   */
  @ReactMethod(isBlockingSynchronousMethod = true)
  public boolean hushOthers(boolean wanted) {
    AudioManager audio = getReactApplicationContext().getSystemService(AudioManager.class);
    int answer =
        wanted
            ? audio.requestAudioFocus(
                speaking, AudioManager.STREAM_MUSIC, AudioManager.AUDIOFOCUS_GAIN_TRANSIENT_EXCLUSIVE)
            : audio.abandonAudioFocus(speaking);
    return answer == AudioManager.AUDIOFOCUS_REQUEST_GRANTED || !isInCall();
  }

  /** The music of other apps rests while this one plays something, and goes on after it. A call does not rest. */
  @ReactMethod
  public void playAlone(String sound, boolean wanted) {
    AudioManager audio = getReactApplicationContext().getSystemService(AudioManager.class);
    AudioManager.OnAudioFocusChangeListener listener =
        listening.computeIfAbsent(
            sound, name -> change -> getReactApplicationContext().emitDeviceEvent("zembPlayedOver " + name, change));
    if (!wanted) audio.abandonAudioFocus(listener);
    else if (!isInCall())
      audio.requestAudioFocus(listener, AudioManager.STREAM_MUSIC, AudioManager.AUDIOFOCUS_GAIN_TRANSIENT);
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
}
