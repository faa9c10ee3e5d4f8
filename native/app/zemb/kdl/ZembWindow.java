package app.zemb.kdl;

import android.content.Intent;
import android.content.IntentSender;
import android.os.Bundle;
import androidx.lifecycle.Lifecycle;
import androidx.lifecycle.LifecycleEventObserver;
import com.facebook.react.ReactActivity;
import com.facebook.react.modules.core.PermissionListener;
import java.util.HashMap;
import java.util.Iterator;
import java.util.Map;

/**
 * The app's only window. What it has asked of the person, or of another app, is answered to this window alone. The libraries
 * ask nothing further until then: closed over an open question, the app could choose no photo, share no file and ask for no
 * right any more, for as long as its code runs on. So whatever is open is refused as the window closes.
 */
public abstract class ZembWindow extends ReactActivity {
  /** How to refuse each open question, by its code. Questions for rights have codes of their own, which count as negative here. */
  private final Map<Integer, Runnable> open = new HashMap<>();

  private final LifecycleEventObserver end = (window, event) -> {
    if (event != Lifecycle.Event.ON_DESTROY) return;
    // A refusal may set off the next question.
    while (!open.isEmpty()) {
      Iterator<Runnable> refusals = open.values().iterator();
      Runnable refusal = refusals.next();
      refusals.remove();
      try {
        refusal.run();
      } catch (RuntimeException answered) {
        // While another question for rights is open, the system answers the next one at once, before it stands here. Some
        // libraries fail over a second answer, and the window would take the whole app with it.
      }
    }
  };

  private void asks(int code, Runnable refusal) {
    // Libraries ask from any thread.
    runOnUiThread(
        () -> {
          open.put(code, refusal);
          // Who came last hears of the end first, and so before the libraries forget who has asked.
          getLifecycle().removeObserver(end);
          getLifecycle().addObserver(end);
        });
  }

  private void asksAnotherApp(int code) {
    // Below 0 nobody waits for an answer.
    if (code < 0) return;
    LateChoice.keep(null);
    asks(code, () -> getReactHost().onActivityResult(this, code, RESULT_CANCELED, null));
  }

  @Override
  public void startActivityForResult(Intent intent, int code, Bundle options) {
    super.startActivityForResult(intent, code, options);
    asksAnotherApp(code);
  }

  @Override
  public void startIntentSenderForResult(
      IntentSender intent, int code, Intent fill, int mask, int values, int extra, Bundle options)
      throws IntentSender.SendIntentException {
    super.startIntentSenderForResult(intent, code, fill, mask, values, extra, options);
    asksAnotherApp(code);
  }

  @Override
  public void onActivityResult(int code, int result, Intent data) {
    open.remove(code);
    LateChoice.keep(data);
    super.onActivityResult(code, result, data);
  }

  @Override
  public void requestPermissions(String[] rights, int code, PermissionListener listener) {
    super.requestPermissions(rights, code, listener);
    // Without an answer for any right, as the system itself does it.
    asks(~code, () -> listener.onRequestPermissionsResult(code, new String[0], new int[0]));
  }

  @Override
  public void onRequestPermissionsResult(int code, String[] rights, int[] answers) {
    open.remove(~code);
    super.onRequestPermissionsResult(code, rights, answers);
  }

  @Override
  protected void onCreate(Bundle saved) {
    // Taken up again from the recent apps, or made anew, it is handed the link or share that it once began with.
    boolean isFirst = saved == null && (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) == 0;
    if (!isFirst) setIntent(new Intent(Intent.ACTION_MAIN));
    makeReadable(getIntent());
    // The app builds its screens by itself. What the system has kept of them would end it.
    super.onCreate(null);
    LateKeyboard.follow(getWindow());
  }

  /**
   * The libraries hear of a window's end a moment late. If the next one is there by then, as when the phone has got another
   * language, they do not hear of it at all, and no photo could be chosen any more. So they are told at once.
   */
  @Override
  protected void onDestroy() {
    super.onDestroy();
    getReactHost().onHostDestroy(this);
  }

  /**
   * A link or share that comes while the code is still starting is told to nobody. So the window keeps it as its own, and
   * the router finds it as the one that the app was opened with.
   */
  @Override
  public void onNewIntent(Intent intent) {
    makeReadable(intent);
    setIntent(intent);
    super.onNewIntent(intent);
  }

  /** The library for shares overlooks a text that comes with its look, as apps share it straight out of a field. */
  private static void makeReadable(Intent intent) {
    try {
      CharSequence text = intent.getCharSequenceExtra(Intent.EXTRA_TEXT);
      if (text != null) intent.putExtra(Intent.EXTRA_TEXT, text.toString());
    } catch (RuntimeException foreign) {
      // Something that only the other app can read came along. Whoever looked at the rest would fail as well.
      intent.replaceExtras((Bundle) null);
    }
  }
}
