package app.zemb.kdl;

import android.app.Activity;
import android.content.Intent;
import android.os.Bundle;

/** Taken up again from the recent apps, or made anew, the window is handed the link or share that it once began with. */
final class OldIntent {
  private OldIntent() {}

  static void forget(Activity activity, Bundle saved) {
    int flags = activity.getIntent().getFlags();
    if (saved == null && (flags & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) == 0) return;
    activity.setIntent(new Intent(Intent.ACTION_MAIN));
  }
}
