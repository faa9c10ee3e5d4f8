package app.zemb.kdl;

import android.app.AlarmManager;
import android.app.Notification;
import android.app.NotificationChannel;
import android.app.NotificationManager;
import android.app.PendingIntent;
import android.app.Service;
import android.content.Context;
import android.content.Intent;
import android.content.pm.ServiceInfo;
import android.net.ConnectivityManager;
import android.net.Network;
import android.os.Build;
import android.os.IBinder;
import android.os.PowerManager;
import android.os.SystemClock;
import androidx.core.app.NotificationCompat;
import androidx.core.app.ServiceCompat;
import com.facebook.react.ReactApplication;
import com.facebook.react.ReactHost;
import com.facebook.react.ReactInstanceEventListener;
import com.facebook.react.bridge.Arguments;
import com.facebook.react.bridge.ReactContext;
import com.facebook.react.bridge.UiThreadUtil;
import com.facebook.react.bridge.WritableMap;
import com.facebook.react.jstasks.HeadlessJsTaskConfig;
import com.facebook.react.jstasks.HeadlessJsTaskContext;
import java.util.Locale;

/**
 * Keeps the app's code there after its window has closed, under the notice that Android demands. What arrives from the
 * network wakes the phone and reaches the code. Its timers run only during a task, for which React Native draws frame
 * after frame: so there is one only while there may be more to do.
 */
public final class StandingService extends Service implements ReactInstanceEventListener {
  private static final String TASK = "zemb.standing";
  private static final String CHANNEL = "standing";
  private static final int NOTICE = 4600;
  static final String LOOK = "app.zemb.kdl.LOOK";
  private static final long LOOK_EVERY_MS = 10 * 60_000;
  /** Long enough for the code to start and ask the server what has come. */
  private static final long VISIT_MS = 30_000;
  private static final long LONGEST_TASK_MS = 60_000;
  /** Enough to call the server, whose answer wakes the phone again. */
  static final long AWAKE_MS = 5_000;

  /** Newer systems may refuse this, once they have ended the app: then the service only looks in, at each alarm. */
  private boolean isStanding;
  private PowerManager.WakeLock awake;

  private final ConnectivityManager.NetworkCallback network = new ConnectivityManager.NetworkCallback() {
    @Override
    public void onAvailable(Network available) {
      UiThreadUtil.runOnUiThread(() -> rouse(true));
    }
  };

  @Override
  public void onCreate() {
    awake = getSystemService(PowerManager.class).newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "zemb:standing");
    followNetwork(true);
  }

  /** Tells at once of the one that is there. */
  private void followNetwork(boolean wanted) {
    ConnectivityManager networks = getSystemService(ConnectivityManager.class);
    try {
      if (wanted) networks.registerDefaultNetworkCallback(network);
      else networks.unregisterNetworkCallback(network);
    } catch (RuntimeException refused) {
      // By the systems of some makers, where it would else end the app at every start. The alarms are left.
    }
  }

  @Override
  public int onStartCommand(Intent intent, int flags, int startId) {
    if (!isStanding) isStanding = stand();
    rouse(intent != null && LOOK.equals(intent.getAction()));
    // After Android has ended the process, it starts this service again, and with it the code.
    if (isStanding) return START_STICKY;
    UiThreadUtil.runOnUiThread(this::endVisit, VISIT_MS);
    return START_NOT_STICKY;
  }

  private boolean stand() {
    int type = Build.VERSION.SDK_INT >= 34 ? ServiceInfo.FOREGROUND_SERVICE_TYPE_REMOTE_MESSAGING : 0;
    try {
      ServiceCompat.startForeground(this, NOTICE, notice(), type);
      return true;
    } catch (IllegalStateException notAllowedFromBehind) {
      return false;
    }
  }

  /** The app may have been opened meanwhile, from where the service can stay. */
  private void endVisit() {
    if (!isStanding) stopSelf();
  }

  /** Has the code look after its line. It may have slept through the end of it, unless it calls for this itself. */
  private void rouse(boolean mayHaveSlept) {
    setAlarm(this);
    ReactHost host = host();
    ReactContext running = host.getCurrentReactContext();
    // There is a context a moment before the code in it can be called.
    if (running != null && running.hasActiveReactInstance()) {
      awake.acquire(AWAKE_MS);
      startTask(running, mayHaveSlept);
    } else {
      // Also while the code itself is read, which only begins once there is a context.
      awake.acquire(VISIT_MS);
      host.removeReactInstanceEventListener(this);
      host.addReactInstanceEventListener(this);
      host.start();
    }
  }

  @Override
  public void onReactContextInitialized(ReactContext started) {
    host().removeReactInstanceEventListener(this);
    startTask(started, true);
  }

  private void startTask(ReactContext context, boolean mayHaveSlept) {
    WritableMap data = Arguments.createMap();
    data.putBoolean("mayHaveSlept", mayHaveSlept);
    HeadlessJsTaskContext.getInstance(context)
        .startTask(new HeadlessJsTaskConfig(TASK, data, LONGEST_TASK_MS, true));
  }

  private ReactHost host() {
    return ((ReactApplication) getApplication()).getReactHost();
  }

  /** From Android 12 on a service that was ended may stay again only after an exact one, which Android 14 leaves to the person. */
  static void setAlarm(Context context) {
    AlarmManager alarms = context.getSystemService(AlarmManager.class);
    Intent look = new Intent(context, Restart.class).setAction(LOOK);
    PendingIntent next = PendingIntent.getBroadcast(context, 0, look, PendingIntent.FLAG_IMMUTABLE);
    long at = SystemClock.elapsedRealtime() + LOOK_EVERY_MS;
    if (Build.VERSION.SDK_INT >= 31 && alarms.canScheduleExactAlarms())
      alarms.setExactAndAllowWhileIdle(AlarmManager.ELAPSED_REALTIME_WAKEUP, at, next);
    else alarms.setAndAllowWhileIdle(AlarmManager.ELAPSED_REALTIME_WAKEUP, at, next);
  }

  @Override
  public void onDestroy() {
    followNetwork(false);
    host().removeReactInstanceEventListener(this);
  }

  @Override
  public IBinder onBind(Intent intent) {
    return null;
  }

  private Notification notice() {
    // It stands in the system's shade, and so speaks the system's language.
    boolean isArabic = "ar".equals(Locale.getDefault().getLanguage());
    if (Build.VERSION.SDK_INT >= 26) {
      NotificationChannel channel =
          new NotificationChannel(
              CHANNEL, isArabic ? "الاتصال" : "Connection", NotificationManager.IMPORTANCE_LOW);
      // It is no news, for which the app's icon would bear a mark day and night.
      channel.setShowBadge(false);
      getSystemService(NotificationManager.class).createNotificationChannel(channel);
    }
    // As from the launcher: the app comes to the front as it was left.
    Intent open = getPackageManager().getLaunchIntentForPackage(getPackageName());
    return new NotificationCompat.Builder(this, CHANNEL)
        .setContentTitle("Zemb")
        .setContentText(isArabic ? "متصل عشان توصلك الإشعارات" : "Connected for notifications")
        .setSmallIcon(R.drawable.notification_icon)
        .setContentIntent(PendingIntent.getActivity(this, 0, open, PendingIntent.FLAG_IMMUTABLE))
        .setOngoing(true)
        // Or the system would put it into one bundle with the news.
        .setGroup(CHANNEL)
        .setPriority(NotificationCompat.PRIORITY_MIN)
        .build();
  }
}
