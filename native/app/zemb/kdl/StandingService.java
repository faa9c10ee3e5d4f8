package app.zemb.kdl;

import android.app.Notification;
import android.app.NotificationChannel;
import android.app.NotificationManager;
import android.app.PendingIntent;
import android.app.Service;
import android.content.Intent;
import android.content.pm.ServiceInfo;
import android.os.Build;
import android.os.IBinder;
import androidx.core.app.NotificationCompat;
import androidx.core.app.ServiceCompat;
import com.facebook.react.ReactApplication;
import com.facebook.react.ReactHost;
import com.facebook.react.ReactInstanceEventListener;
import com.facebook.react.bridge.Arguments;
import com.facebook.react.bridge.ReactContext;
import com.facebook.react.jstasks.HeadlessJsTaskConfig;
import com.facebook.react.jstasks.HeadlessJsTaskContext;

/**
 * Keeps the app's code running after its window has closed, under the notice that Android demands. React Native's own
 * service for this also keeps the processor awake for as long as it runs, which here is always. This one lets it sleep:
 * what arrives from the network wakes it.
 */
public final class StandingService extends Service implements ReactInstanceEventListener {
  private static final String TASK = "zemb.standing";
  private static final String CHANNEL = "standing";
  private static final int NOTICE = 4600;

  static volatile boolean isRunning;

  private ReactContext context;
  private int task;

  @Override
  public int onStartCommand(Intent intent, int flags, int startId) {
    int type = Build.VERSION.SDK_INT >= 34 ? ServiceInfo.FOREGROUND_SERVICE_TYPE_REMOTE_MESSAGING : 0;
    try {
      ServiceCompat.startForeground(this, NOTICE, notice(), type);
    } catch (IllegalStateException notAllowedFromBehind) {
      stopSelf();
      return START_NOT_STICKY;
    }
    if (!isRunning) {
      isRunning = true;
      startCode();
    }
    // After Android has ended the process, it starts this service again, and with it the code.
    return START_STICKY;
  }

  private void startCode() {
    ReactHost host = ((ReactApplication) getApplication()).getReactHost();
    ReactContext running = host.getCurrentReactContext();
    // There is a context a moment before the code in it can be called.
    if (running != null && running.hasActiveReactInstance()) {
      onReactContextInitialized(running);
    } else {
      host.addReactInstanceEventListener(this);
      host.start();
    }
  }

  /** While a task runs, the timers of the code go on without a window. */
  @Override
  public void onReactContextInitialized(ReactContext started) {
    ((ReactApplication) getApplication()).getReactHost().removeReactInstanceEventListener(this);
    context = started;
    task = HeadlessJsTaskContext.getInstance(started)
        .startTask(new HeadlessJsTaskConfig(TASK, Arguments.createMap(), 0, true));
  }

  @Override
  public void onDestroy() {
    isRunning = false;
    ((ReactApplication) getApplication()).getReactHost().removeReactInstanceEventListener(this);
    if (context != null) HeadlessJsTaskContext.getInstance(context).finishTask(task);
    super.onDestroy();
  }

  @Override
  public IBinder onBind(Intent intent) {
    return null;
  }

  private Notification notice() {
    if (Build.VERSION.SDK_INT >= 26) {
      NotificationChannel channel =
          new NotificationChannel(CHANNEL, "Connection", NotificationManager.IMPORTANCE_LOW);
      getSystemService(NotificationManager.class).createNotificationChannel(channel);
    }
    // As from the launcher: the app comes to the front as it was left.
    Intent open = getPackageManager().getLaunchIntentForPackage(getPackageName());
    return new NotificationCompat.Builder(this, CHANNEL)
        .setContentTitle("Zemb")
        .setContentText("Connected for notifications")
        .setSmallIcon(R.drawable.notification_icon)
        .setContentIntent(PendingIntent.getActivity(this, 0, open, PendingIntent.FLAG_IMMUTABLE))
        .setOngoing(true)
        .setPriority(NotificationCompat.PRIORITY_MIN)
        .build();
  }
}
