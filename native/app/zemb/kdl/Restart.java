package app.zemb.kdl;

import android.content.BroadcastReceiver;
import android.content.ComponentName;
import android.content.Context;
import android.content.Intent;
import android.content.pm.PackageManager;
import android.os.PowerManager;
import androidx.core.content.ContextCompat;

/**
 * Android forgets a running service when the phone starts anew, and with each update of the app: this brings it back. Alarms
 * come here as well, for the service of an ended app is only started from a receiver that has just been woken.
 */
public final class Restart extends BroadcastReceiver {
  /** Outlives the app. While nobody wants the service, neither the phone's start nor an alarm that is still set wakes this. */
  static void follow(Context context, boolean isWanted) {
    int state =
        isWanted
            ? PackageManager.COMPONENT_ENABLED_STATE_ENABLED
            : PackageManager.COMPONENT_ENABLED_STATE_DEFAULT;
    ComponentName self = new ComponentName(context, Restart.class);
    context.getPackageManager().setComponentEnabledSetting(self, state, PackageManager.DONT_KILL_APP);
  }

  @Override
  public void onReceive(Context context, Intent event) {
    Intent service = new Intent(context, StandingService.class).setAction(event.getAction());
    // An alarm keeps the phone awake only until this returns, and the service begins after that.
    context
        .getSystemService(PowerManager.class)
        .newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "zemb:restart")
        .acquire(StandingService.AWAKE_MS);
    try {
      // At an alarm newer systems allow the service, but not always that it stays.
      if (StandingService.LOOK.equals(event.getAction())) context.startService(service);
      else {
        // They allow it for some seconds only, in which a phone that has just started may not get this far.
        StandingService.setAlarm(context);
        ContextCompat.startForegroundService(context, service);
      }
    } catch (RuntimeException restricted) {
      // Also by its reader, in the system's battery settings. The service then waits for the app to be opened.
    }
  }
}
