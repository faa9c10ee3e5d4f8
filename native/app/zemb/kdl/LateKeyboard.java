package app.zemb.kdl;

import android.os.Build;
import android.view.View;
import android.view.ViewTreeObserver;
import android.view.Window;
import android.view.inputmethod.InputMethodManager;
import android.widget.EditText;
import com.facebook.react.interfaces.ExtraWindowEventListener;

/**
 * Android opens no keyboard for a field whose window does not have the focus yet: one that a sheet begins with, or one that
 * the choice of "Reply" in a sheet leads back to. So it opens once the window has the focus.
 */
final class LateKeyboard
    implements ViewTreeObserver.OnGlobalFocusChangeListener, ViewTreeObserver.OnWindowFocusChangeListener {
  /** The app's sheets are windows of their own. */
  static final ExtraWindowEventListener IN_SHEETS =
      new ExtraWindowEventListener() {
        @Override
        public void onExtraWindowCreate(Window sheet) {
          follow(sheet);
        }

        @Override
        public void onExtraWindowDestroy(Window sheet) {}
      };

  private final View root;
  private boolean isOwed;

  private LateKeyboard(View root) {
    this.root = root;
    onGlobalFocusChanged(null, root.findFocus());
  }

  static void follow(Window window) {
    // Older phones give the focus to the first field of every window by themselves, which asks for no keyboard.
    if (Build.VERSION.SDK_INT < 28) return;
    View root = window.getDecorView();
    LateKeyboard keyboard = new LateKeyboard(root);
    root.getViewTreeObserver().addOnGlobalFocusChangeListener(keyboard);
    root.getViewTreeObserver().addOnWindowFocusChangeListener(keyboard);
  }

  @Override
  public void onGlobalFocusChanged(View before, View now) {
    isOwed = now instanceof EditText && !root.hasWindowFocus();
  }

  @Override
  public void onWindowFocusChanged(boolean hasFocus) {
    if (!hasFocus || !isOwed) return;
    isOwed = false;
    View field = root.findFocus();
    // The keyboard hears of the window a moment later.
    root.post(() -> root.getContext().getSystemService(InputMethodManager.class).showSoftInput(field, 0));
  }
}
