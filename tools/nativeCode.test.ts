/*
 * Checks the Java code of the Android app without an Android SDK or a phone. STANDINS maps full
 * type names to small Java stubs; the first test writes them out, compiles them with the app's own
 * sources and runs the Start class among them, whose printed lines and leftover files show how
 * that code behaved. Some stubs throw where a phone might refuse, so the sources have to get past
 * that. The other two tests only compare text: the React Native stubs with that library's sources,
 * and task and event names with the app's TypeScript.
 */
import { execFileSync, spawnSync } from 'node:child_process';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterAll, expect, test } from 'vitest';

/**
 * The path is relative, as are node_modules and src/platform further down, so the tests have to
 * run from the top folder of the project. The sources there share the package app.zemb.kdl with
 * Start and R in STANDINS, so Start can call them without an import. A new type or method of
 * Android, React Native or OkHttp that they use needs its stub below, or the compilation fails.
 */
const SOURCES = 'native/app/zemb/kdl';

/** Only what our code names of the system and of React Native, signed as in their sources. */
const STANDINS: Record<string, string> = {
  'android.app.Activity': `class Activity extends android.content.Context {
    public static final int RESULT_CANCELED = 0;
    public final void runOnUiThread(Runnable r) {}
    public void startActivityForResult(android.content.Intent i, int code, android.os.Bundle options) {}
    public void startIntentSenderForResult(android.content.IntentSender s, int code, android.content.Intent i,
      int mask, int values, int extra, android.os.Bundle options) throws android.content.IntentSender.SendIntentException {}
    public interface ScreenCaptureCallback { void onScreenCaptured(); }
    public void registerScreenCaptureCallback(java.util.concurrent.Executor e, ScreenCaptureCallback c) {}
    private android.content.Intent intent = new android.content.Intent("a link");
    public android.content.Intent getIntent() { return intent; }
    public void setIntent(android.content.Intent i) { intent = i; }
    public android.view.Window getWindow() { return null; } }`,
  'android.app.AlarmManager': `class AlarmManager {
    public static final int ELAPSED_REALTIME_WAKEUP = 2;
    public static PendingIntent next;
    public boolean canScheduleExactAlarms() { return true; }
    public void setExactAndAllowWhileIdle(int type, long at, PendingIntent p) { next = p; }
    // After this one the service could look in, and not stay.
    public void setAndAllowWhileIdle(int type, long at, PendingIntent p) {}
  }`,
  'android.app.Application':
    'class Application extends android.content.Context implements com.facebook.react.ReactApplication {}',
  'android.app.Notification': 'class Notification {}',
  'android.app.NotificationChannel': `class NotificationChannel {
    public NotificationChannel(String id, CharSequence name, int importance) {}
    public void setShowBadge(boolean shows) {} }`,
  'android.app.NotificationManager': `class NotificationManager {
    public static final int IMPORTANCE_LOW = 2;
    public void createNotificationChannel(NotificationChannel c) {} }`,
  'android.app.PendingIntent': `class PendingIntent {
    public static final int FLAG_IMMUTABLE = 1 << 26;
    public static PendingIntent getActivity(android.content.Context c, int code, android.content.Intent i, int f) {
      return null; }
    /** An ended app is only woken by what it receives. */
    public android.content.Intent received;
    public static PendingIntent getService(android.content.Context c, int code, android.content.Intent i, int f) {
      return new PendingIntent(); }
    public static PendingIntent getBroadcast(android.content.Context c, int code, android.content.Intent i, int f) {
      PendingIntent sent = new PendingIntent();
      sent.received = i;
      return sent; } }`,
  'android.app.Service': `abstract class Service extends android.content.Context {
    public static final int START_STICKY = 1, START_NOT_STICKY = 2;
    public void onCreate() {}
    public int onStartCommand(android.content.Intent i, int flags, int startId) { return 0; }
    public void onDestroy() {}
    public abstract android.os.IBinder onBind(android.content.Intent i);
    public final Application getApplication() { return new Application(); }
    public final void stopSelf() {} }`,
  'android.content.BroadcastReceiver': `abstract class BroadcastReceiver {
    public abstract void onReceive(Context c, Intent i); }`,
  'android.content.ClipData': `class ClipData {
    public static class Item { public android.net.Uri getUri() { return null; } }
    public int getItemCount() { return 0; }
    public Item getItemAt(int index) { return null; } }`,
  'android.content.ClipDescription': `class ClipDescription {
    public static final int CLASSIFICATION_COMPLETE = 3;
    public int getClassificationStatus() { return 0; }
    public float getConfidenceScore(String entity) { return 0; } }`,
  'android.content.ClipboardManager': `class ClipboardManager {
    public ClipDescription getPrimaryClipDescription() { return null; } }`,
  'android.content.ComponentName':
    'class ComponentName { public ComponentName(Context c, Class<?> type) {} }',
  'android.content.ContentResolver': `abstract class ContentResolver {
    public final java.io.InputStream openInputStream(android.net.Uri uri) throws java.io.FileNotFoundException {
      return null; }
    public final String getType(android.net.Uri uri) { return null; } }`,
  'android.content.Context': `class Context {
    public ContentResolver getContentResolver() { return new ContentResolver() {}; }
    public android.content.res.AssetManager getAssets() { return null; }
    public <T> T getSystemService(Class<T> type) {
      try { return type.getConstructor().newInstance(); } catch (ReflectiveOperationException none) { return null; } }
    public android.content.pm.PackageManager getPackageManager() { return new android.content.pm.PackageManager(); }
    public String getPackageName() { return null; }
    public java.io.File getCacheDir() { return null; }
    public java.util.concurrent.Executor getMainExecutor() { return null; }
    public Object startService(Intent i) {
      System.out.println("looks in");
      return null; }
    public Intent registerReceiver(BroadcastReceiver r, IntentFilter f) { return null; }
    public void unregisterReceiver(BroadcastReceiver r) {}
    public boolean stopService(Intent i) { return true; } }`,
  'android.content.Intent': `class Intent {
    public static final String ACTION_MAIN = "android.intent.action.MAIN", EXTRA_TEXT = "android.intent.extra.TEXT";
    public static final int FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY = 1 << 20;
    public Intent(Context c, Class<?> type) {}
    public Intent(String name) { action = name; }
    private String action;
    public Intent setAction(String next) { action = next; return this; }
    public String getAction() { return action; }
    public CharSequence getCharSequenceExtra(String name) { return null; }
    public String getStringExtra(String name) { return null; }
    public Intent putExtra(String name, String value) { return this; }
    public Intent replaceExtras(android.os.Bundle extras) { return this; }
    public Intent replaceExtras(Intent source) { return this; }
    public ClipData getClipData() { return null; }
    public android.net.Uri getData() { return null; }
    public int getFlags() { return 0; } }`,
  'android.content.IntentSender':
    'class IntentSender { public static class SendIntentException extends Exception {} }',
  'android.content.IntentFilter': 'class IntentFilter { public IntentFilter(String action) {} }',
  'android.content.pm.PackageManager': `class PackageManager {
    public static final int COMPONENT_ENABLED_STATE_DEFAULT = 0, COMPONENT_ENABLED_STATE_ENABLED = 1, DONT_KILL_APP = 1;
    public static int state;
    public void setComponentEnabledSetting(android.content.ComponentName c, int next, int flags) { state = next; }
    public android.content.Intent getLaunchIntentForPackage(String name) { return null; } }`,
  'android.content.pm.ServiceInfo':
    'class ServiceInfo { public static final int FOREGROUND_SERVICE_TYPE_REMOTE_MESSAGING = 512; }',
  'android.content.res.AssetManager': 'class AssetManager {}',
  'android.graphics.Bitmap': `class Bitmap {
    public enum CompressFormat { JPEG, PNG }
    public enum Config { ARGB_8888, RGBA_1010102 }
    private final Config config;
    public Bitmap(Config c) { config = c; }
    public static Bitmap createBitmap(int width, int height, Config c) { return null; }
    public Bitmap copy(Config c, boolean isMutable) { return new Bitmap(c); }
    public boolean sameAs(Bitmap other) { return false; }
    public boolean hasAlpha() { return false; }
    public void recycle() {}
    public boolean compress(CompressFormat f, int quality, java.io.OutputStream out) {
      System.out.println(f + " of " + config);
      return true; } }`,
  'android.graphics.ImageDecoder': `abstract class ImageDecoder {
    public static final int ALLOCATOR_SOFTWARE = 1;
    public static class Source {}
    public interface ImageInfo { android.util.Size getSize(); }
    public interface OnHeaderDecodedListener { void onHeaderDecoded(ImageDecoder d, ImageInfo i, Source s); }
    public static Source createSource(android.content.ContentResolver r, android.net.Uri uri) { return null; }
    public static Bitmap decodeBitmap(Source s, OnHeaderDecodedListener l) throws java.io.IOException {
      return new Bitmap(Bitmap.Config.RGBA_1010102); }
    public abstract void setAllocator(int allocator);
    public abstract void setTargetSize(int width, int height); }`,
  'android.graphics.BitmapFactory': `class BitmapFactory {
    public static class Options {
      public boolean inJustDecodeBounds;
      public int outWidth = 4000, outHeight = 3000;
      public Bitmap.Config outConfig = Bitmap.Config.RGBA_1010102; }
    public static Object decodeStream(java.io.InputStream in, Object padding, Options o) { return null; } }`,
  'android.graphics.Canvas': `class Canvas {
    public Canvas(Bitmap b) {}
    public void drawText(String text, float x, float y, Paint p) {} }`,
  'android.graphics.Color': 'class Color { public static final int BLACK = 0xFF000000; }',
  'android.graphics.Paint': `class Paint {
    public void setTextSize(float size) {}
    public Typeface setTypeface(Typeface face) { return face; } }`,
  'android.graphics.Rect': 'class Rect { public Rect(int left, int top, int right, int bottom) {} }',
  'android.graphics.Typeface': `class Typeface {
    public static final int NORMAL = 0, ITALIC = 2;
    public static Typeface create(Typeface family, int style) { return null; }
    public static Typeface createFromAsset(android.content.res.AssetManager a, String path) { return null; } }`,
  'android.media.AudioManager': `class AudioManager {
    public static final String ACTION_AUDIO_BECOMING_NOISY = "android.media.AUDIO_BECOMING_NOISY";
    public static final int MODE_NORMAL = 0, STREAM_MUSIC = 3, AUDIOFOCUS_GAIN_TRANSIENT_EXCLUSIVE = 4,
      AUDIOFOCUS_GAIN_TRANSIENT = 2,
      AUDIOFOCUS_REQUEST_GRANTED = 1,
      AUDIOFOCUS_LOSS = -1, AUDIOFOCUS_LOSS_TRANSIENT = -2;
    public interface OnAudioFocusChangeListener { void onAudioFocusChange(int change); }
    public int requestAudioFocus(OnAudioFocusChangeListener l, int stream, int gain) { return 1; }
    public int abandonAudioFocus(OnAudioFocusChangeListener l) { return 1; }
    public int getMode() { return MODE_NORMAL; } }`,
  'android.net.ConnectivityManager': `class ConnectivityManager {
    public static class NetworkCallback { public void onAvailable(Network n) {} }
    /** As the systems of some makers do. */
    public void registerDefaultNetworkCallback(NetworkCallback c) { throw new SecurityException(); }
    public void unregisterNetworkCallback(NetworkCallback c) { throw new IllegalArgumentException(); } }`,
  'android.net.Network': 'class Network {}',
  'android.net.Uri': `abstract class Uri {
    public static Uri parse(String uri) { return null; }
    public static Uri fromFile(java.io.File file) { return null; } }`,
  'android.os.Build': 'class Build { public static class VERSION { public static final int SDK_INT = 36; } }',
  'android.os.Bundle': 'class Bundle {}',
  'android.os.IBinder': 'interface IBinder {}',
  'android.os.PowerManager': `class PowerManager {
    public static final int PARTIAL_WAKE_LOCK = 1;
    public final class WakeLock {
      public void acquire(long timeout) {} }
    public WakeLock newWakeLock(int level, String tag) { return new WakeLock(); } }`,
  'android.os.SystemClock': 'class SystemClock { public static long elapsedRealtime() { return 0; } }',
  'android.util.Size': `class Size {
    public Size(int width, int height) {}
    public int getWidth() { return 0; }
    public int getHeight() { return 0; } }`,
  'android.view.View': `class View {
    public boolean hasWindowFocus;
    public View focused;
    public final ViewTreeObserver observer = new ViewTreeObserver();
    public final boolean hasWindowFocus() { return hasWindowFocus; }
    public View findFocus() { return focused; }
    public ViewTreeObserver getViewTreeObserver() { return observer; }
    public boolean post(Runnable r) { r.run(); return true; }
    public final int getWidth() { return 0; }
    public final int getHeight() { return 0; }
    public void setSystemGestureExclusionRects(java.util.List<android.graphics.Rect> rects) {}
    public final android.content.Context getContext() {
      return new android.content.Context() {
        public <T> T getSystemService(Class<T> type) {
          return type.cast(new android.view.inputmethod.InputMethodManager()); } }; }
    public void setBackgroundColor(int color) {} }`,
  'android.view.ViewTreeObserver': `class ViewTreeObserver {
    public interface OnGlobalFocusChangeListener { void onGlobalFocusChanged(View before, View now); }
    public interface OnWindowFocusChangeListener { void onWindowFocusChanged(boolean hasFocus); }
    public OnGlobalFocusChangeListener views;
    public OnWindowFocusChangeListener window;
    public void addOnGlobalFocusChangeListener(OnGlobalFocusChangeListener l) { views = l; }
    public void addOnWindowFocusChangeListener(OnWindowFocusChangeListener l) { window = l; } }`,
  'android.view.inputmethod.InputMethodManager': `class InputMethodManager {
    public boolean showSoftInput(android.view.View v, int flags) { System.out.println("keyboard"); return true; } }`,
  'android.widget.EditText': 'class EditText extends android.view.View {}',
  'android.view.WindowManager': `interface WindowManager {
    int SCREEN_RECORDING_STATE_VISIBLE = 1;
    int addScreenRecordingCallback(java.util.concurrent.Executor e, java.util.function.Consumer<Integer> c);
    void removeScreenRecordingCallback(java.util.function.Consumer<Integer> c); }`,
  'android.util.DisplayMetrics': 'class DisplayMetrics { public float scaledDensity; }',
  'android.util.TypedValue': `class TypedValue {
    public static final int COMPLEX_UNIT_SP = 2;
    public static float deriveDimension(int unit, float pixels, DisplayMetrics m) { return 0; } }`,
  'android.view.Window': `abstract class Window {
    public abstract View getDecorView();
    public abstract void setNavigationBarColor(int color); }`,
  'android.view.textclassifier.TextClassifier': 'interface TextClassifier { String TYPE_URL = "url"; }',
  'android.webkit.CookieManager': `abstract class CookieManager {
    public static boolean isAway = true;
    public static CookieManager getInstance() {
      if (isAway) throw new RuntimeException("No WebView installed");
      return null; } }`,
  'androidx.appcompat.app.AppCompatActivity': `class AppCompatActivity extends android.app.Activity {
    public androidx.lifecycle.Lifecycle getLifecycle() { return null; } }`,
  'androidx.appcompat.app.AppCompatDelegate': `abstract class AppCompatDelegate {
    public static final int MODE_NIGHT_NO = 1, MODE_NIGHT_YES = 2;
    public static void setDefaultNightMode(int mode) {} }`,
  'androidx.core.app.NotificationCompat': `class NotificationCompat {
    public static final int PRIORITY_MIN = -2;
    public static class Builder {
      public Builder(android.content.Context c, String channel) {}
      public Builder setContentTitle(CharSequence t) { return this; }
      public Builder setContentText(CharSequence t) { return this; }
      public Builder setSmallIcon(int icon) { return this; }
      public Builder setContentIntent(android.app.PendingIntent i) { return this; }
      public Builder setGroup(String key) { return this; }
      public Builder setOngoing(boolean on) { return this; }
      public Builder setPriority(int priority) { return this; }
      public android.app.Notification build() { return null; } } }`,
  'androidx.core.app.ServiceCompat': `class ServiceCompat {
    /** As newer systems answer an app that they have ended. */
    public static void startForeground(android.app.Service s, int id, android.app.Notification n, int type) {
      throw new IllegalStateException(); } }`,
  'androidx.core.content.ContextCompat': `class ContextCompat {
    /** As newer systems answer an app that takes too long to begin after the phone's start. */
    public static void startForegroundService(android.content.Context c, android.content.Intent i) {
      throw new IllegalStateException(); } }`,
  'androidx.core.graphics.ColorUtils':
    'class ColorUtils { public static double calculateLuminance(int color) { return 0; } }',
  'androidx.core.view.WindowCompat': `class WindowCompat {
    public static WindowInsetsControllerCompat getInsetsController(android.view.Window w, android.view.View v) {
      return null; } }`,
  'androidx.core.view.WindowInsetsControllerCompat':
    'class WindowInsetsControllerCompat { public void setAppearanceLightNavigationBars(boolean isLight) {} }',
  'androidx.lifecycle.Lifecycle': `abstract class Lifecycle {
    public enum Event { ON_DESTROY }
    public abstract void addObserver(LifecycleObserver o);
    public abstract void removeObserver(LifecycleObserver o); }`,
  'androidx.lifecycle.LifecycleObserver': 'interface LifecycleObserver {}',
  'androidx.lifecycle.LifecycleEventObserver': `interface LifecycleEventObserver extends LifecycleObserver {
    void onStateChanged(LifecycleOwner owner, Lifecycle.Event event); }`,
  'androidx.lifecycle.LifecycleOwner': 'interface LifecycleOwner {}',
  'com.facebook.react.ReactActivity': `abstract class ReactActivity extends androidx.appcompat.app.AppCompatActivity {
    protected ReactHost getReactHost() { return new ReactHost() {}; }
    protected void onCreate(android.os.Bundle saved) {}
    protected void onDestroy() {}
    public void onActivityResult(int code, int result, android.content.Intent data) {}
    public void onNewIntent(android.content.Intent i) {}
    public void requestPermissions(
      String[] rights, int code, com.facebook.react.modules.core.PermissionListener l) {}
    public void onRequestPermissionsResult(int code, String[] rights, int[] answers) {} }`,
  'com.facebook.react.ReactApplication':
    'interface ReactApplication { default ReactHost getReactHost() { return new ReactHost() {}; } }',
  'com.facebook.react.ReactHost': `interface ReactHost {
    default com.facebook.react.bridge.ReactContext getCurrentReactContext() { return null; }
    default Object start() { return null; }
    default void onHostDestroy(android.app.Activity a) {}
    default void onActivityResult(android.app.Activity a, int code, int result, android.content.Intent data) {}
    default void addReactInstanceEventListener(ReactInstanceEventListener l) {}
    default void removeReactInstanceEventListener(ReactInstanceEventListener l) {} }`,
  'com.facebook.react.ReactInstanceEventListener': `interface ReactInstanceEventListener {
    void onReactContextInitialized(com.facebook.react.bridge.ReactContext c); }`,
  'com.facebook.react.ReactPackage': `interface ReactPackage {
    java.util.List<com.facebook.react.bridge.NativeModule> createNativeModules(
      com.facebook.react.bridge.ReactApplicationContext c);
    java.util.List<com.facebook.react.uimanager.ViewManager> createViewManagers(
      com.facebook.react.bridge.ReactApplicationContext c); }`,
  'com.facebook.react.bridge.Arguments': `class Arguments {
    public static WritableMap createMap() { return null; }
    public static WritableArray createArray() { return null; } }`,
  'com.facebook.react.bridge.BaseJavaModule': `abstract class BaseJavaModule implements NativeModule {
    public void invalidate() {}
    protected final ReactApplicationContext getReactApplicationContext() { return null; } }`,
  'com.facebook.react.bridge.LifecycleEventListener':
    'interface LifecycleEventListener { void onHostResume(); void onHostPause(); void onHostDestroy(); }',
  'com.facebook.react.bridge.NativeModule': 'interface NativeModule { String getName(); }',
  'com.facebook.react.bridge.Promise': 'interface Promise { void resolve(Object value); }',
  'com.facebook.react.bridge.ReactApplicationContext':
    'class ReactApplicationContext extends ReactContext {}',
  'com.facebook.react.bridge.ReactContext': `class ReactContext extends android.content.Context {
    public void addLifecycleEventListener(LifecycleEventListener l) {}
    public void addExtraWindowEventListener(com.facebook.react.interfaces.ExtraWindowEventListener l) {}
    public android.app.Activity getCurrentActivity() { return null; }
    public boolean hasActiveReactInstance() { return true; }
    public void emitDeviceEvent(String name) {}
    public void emitDeviceEvent(String name, Object told) {} }`,
  'com.facebook.react.bridge.ReactContextBaseJavaModule': `abstract class ReactContextBaseJavaModule
    extends BaseJavaModule {
    public ReactContextBaseJavaModule(ReactApplicationContext c) {} }`,
  'com.facebook.react.bridge.ReactMethod':
    '@interface ReactMethod { boolean isBlockingSynchronousMethod() default false; }',
  'com.facebook.react.bridge.UIManager': 'interface UIManager { android.view.View resolveView(int tag); }',
  'com.facebook.react.bridge.UiThreadUtil': `class UiThreadUtil {
    public static boolean runOnUiThread(Runnable r) { return true; }
    public static boolean runOnUiThread(Runnable r, long delay) { return true; } }`,
  'com.facebook.react.bridge.WritableMap': `interface WritableMap {
    void putBoolean(String key, boolean value);
    void putString(String key, String value); }`,
  'com.facebook.react.bridge.WritableArray': 'interface WritableArray { void pushMap(WritableMap map); }',
  'com.facebook.react.common.assets.ReactFontManager': `class ReactFontManager {
    public static ReactFontManager getInstance() { return null; }
    public android.graphics.Typeface getTypeface(String family, int style, android.content.res.AssetManager a) {
      return null; }
    public void setTypeface(String family, int style, android.graphics.Typeface face) {} }`,
  'com.facebook.react.interfaces.ExtraWindowEventListener': `interface ExtraWindowEventListener {
    void onExtraWindowCreate(android.view.Window w);
    void onExtraWindowDestroy(android.view.Window w); }`,
  'com.facebook.react.jstasks.HeadlessJsTaskConfig': `class HeadlessJsTaskConfig {
    public HeadlessJsTaskConfig(String key, com.facebook.react.bridge.WritableMap data, long time, boolean inFront) {} }`,
  'com.facebook.react.jstasks.HeadlessJsTaskContext': `class HeadlessJsTaskContext {
    public static HeadlessJsTaskContext getInstance(com.facebook.react.bridge.ReactContext c) { return null; }
    public int startTask(HeadlessJsTaskConfig config) { return 0; } }`,
  'com.facebook.react.modules.core.PermissionListener':
    'interface PermissionListener { boolean onRequestPermissionsResult(int code, String[] rights, int[] answers); }',
  'com.facebook.react.modules.network.CustomClientBuilder':
    'interface CustomClientBuilder { void apply(okhttp3.OkHttpClient.Builder b); }',
  'com.facebook.react.modules.network.NetworkingModule': `class NetworkingModule {
    public static CustomClientBuilder builder;
    public static void setCustomClientBuilder(CustomClientBuilder b) { builder = b; } }`,
  'com.facebook.react.modules.network.OkHttpClientFactory':
    'interface OkHttpClientFactory { okhttp3.OkHttpClient createNewNetworkModuleClient(); }',
  'com.facebook.react.modules.network.OkHttpClientProvider': `class OkHttpClientProvider {
    public static void setOkHttpClientFactory(OkHttpClientFactory f) {}
    public static okhttp3.OkHttpClient.Builder createClientBuilder() { return null; } }`,
  'com.facebook.react.modules.websocket.WebSocketModule': `class WebSocketModule {
    public static void setCustomClientBuilder(com.facebook.react.modules.network.CustomClientBuilder b) {} }`,
  'com.facebook.react.uimanager.DisplayMetricsHolder': `class DisplayMetricsHolder {
    public static android.util.DisplayMetrics getScreenDisplayMetrics() { return null; } }`,
  'com.facebook.react.uimanager.PixelUtil': `class PixelUtil {
    public static float toPixelFromDIP(double value) { return 0; }
    public static float toPixelFromSP(double value) { return 0; }
    public static float toDIPFromPixel(float value) { return 0; } }`,
  'com.facebook.react.uimanager.UIManagerHelper': `class UIManagerHelper {
    public static com.facebook.react.bridge.UIManager getUIManagerForReactTag(
      com.facebook.react.bridge.ReactContext c, int tag) { return null; } }`,
  'com.facebook.react.uimanager.ViewManager': 'abstract class ViewManager {}',
  'okhttp3.Call': 'interface Call { boolean isCanceled(); Response execute() throws java.io.IOException; }',
  'okhttp3.ConnectionPool': 'class ConnectionPool {}',
  'okhttp3.Dispatcher': 'class Dispatcher { public void setMaxRequestsPerHost(int most) {} }',
  'okhttp3.Dns': `interface Dns {
    Dns SYSTEM = host -> {
      java.util.List<java.net.InetAddress> all = new java.util.ArrayList<>();
      for (String each : host.split(" ")) all.add(java.net.InetAddress.getByName(each));
      return all; };
    java.util.List<java.net.InetAddress> lookup(String host) throws java.net.UnknownHostException; }`,
  'okhttp3.EventListener':
    'abstract class EventListener { public void callFailed(Call c, java.io.IOException failure) {} }',
  'okhttp3.Interceptor': `interface Interceptor {
    Response intercept(Chain c) throws java.io.IOException;
    interface Chain {
      Call call();
      Request request();
      Chain withReadTimeout(int time, java.util.concurrent.TimeUnit unit);
      Response proceed(Request r) throws java.io.IOException; } }`,
  'okhttp3.Protocol': 'enum Protocol { HTTP_1_1 }',
  'okhttp3.Request': `class Request {
    public String header(String name) { return null; }
    public String method() { return null; } }`,
  'okhttp3.Response': 'class Response {}',
  'okhttp3.OkHttpClient': `class OkHttpClient {
    public Dispatcher dispatcher() { return new Dispatcher(); }
    public Builder newBuilder() { return null; }
    public Call newCall(Request r) { return null; }
    public static class Builder {
      public Builder connectTimeout(long time, java.util.concurrent.TimeUnit unit) { return this; }
      public Builder writeTimeout(long time, java.util.concurrent.TimeUnit unit) { return this; }
      public Builder readTimeout(long time, java.util.concurrent.TimeUnit unit) { return this; }
      public Builder dns(Dns d) { return this; }
      public ConnectionPool connections;
      public Builder connectionPool(ConnectionPool p) { connections = p; return this; }
      public EventListener listener;
      public Builder eventListener(EventListener l) { listener = l; return this; }
      public Builder protocols(java.util.List<Protocol> p) { return this; }
      public Builder addInterceptor(Interceptor i) { return this; }
      public OkHttpClient build() { return new OkHttpClient(); } } }`,
  'app.zemb.kdl.Start': `class Start {
    public static void main(String[] paths) throws Exception {
      java.io.File cache = new java.io.File(paths[0]);
      OldFiles.dropGiven(cache);
      OldFiles.dropFetched(cache);
      LargePhoto.shrunk(new android.content.Context() {
        public java.io.File getCacheDir() { return cache.getParentFile(); } }, "deep.heic");
      try { ZembPackage.send(null, null); } catch (java.io.IOException notSent) {}
      android.webkit.CookieManager.isAway = false;
      sendOnDeadLine();
      Object second = ZembPackage.addressesOf("::1 ::2 127.0.0.1").get(1);
      if (!(second instanceof java.net.Inet4Address)) throw new Exception(second.toString());
      openSheetWithField();
      for (android.os.Bundle saved : new android.os.Bundle[] {null, new android.os.Bundle()}) openApp(saved);
      for (boolean isWanted : new boolean[] {true, false}) lookIn(isWanted);
      startPhone(); }
    static void startPhone() {
      android.app.AlarmManager.next = null;
      new Restart().onReceive(new android.content.Context(), new android.content.Intent("the phone's start"));
      new Restart().onReceive(new android.content.Context(), android.app.AlarmManager.next.received); }
    static void sendOnDeadLine() throws java.io.IOException {
      okhttp3.Request keyed = new okhttp3.Request() {
        public String method() { return "POST"; }
        public String header(String name) { return name.equals("Accept") ? "application/json" : "its key"; } };
      okhttp3.Interceptor.Chain call = new okhttp3.Interceptor.Chain() {
        public okhttp3.Call call() { return null; }
        public okhttp3.Request request() { return keyed; }
        public okhttp3.Interceptor.Chain withReadTimeout(int time, java.util.concurrent.TimeUnit unit) {
          System.out.println("waits " + unit.toSeconds(time));
          return this; }
        public okhttp3.Response proceed(okhttp3.Request r) throws java.io.IOException {
          throw new java.net.SocketTimeoutException(); } };
      try { ZembPackage.send(call, new okhttp3.OkHttpClient()); }
      catch (java.net.SocketTimeoutException silence) { tryAgain(silence); } }
    static void tryAgain(java.io.IOException silence) {
      ZembPackage.keepCallsMoving();
      okhttp3.OkHttpClient.Builder first = new okhttp3.OkHttpClient.Builder(), next = new okhttp3.OkHttpClient.Builder();
      com.facebook.react.modules.network.NetworkingModule.builder.apply(first);
      first.listener.callFailed(null, silence);
      com.facebook.react.modules.network.NetworkingModule.builder.apply(next);
      System.out.println(next.connections == first.connections ? "same line" : "another line"); }
    static void lookIn(boolean isWanted) {
      Restart.follow(new android.content.Context(), isWanted);
      StandingService service = new StandingService();
      service.onCreate();
      service.onStartCommand(null, 0, 1);
      service.onDestroy();
      android.content.Intent alarm = android.app.AlarmManager.next.received;
      // The system wakes no receiver that is switched off.
      if (android.content.pm.PackageManager.state == 0) System.out.println("stays away");
      else if (alarm != null) new Restart().onReceive(service, alarm); }
    static android.view.Window around(android.view.View view) {
      return new android.view.Window() {
        public android.view.View getDecorView() { return view; }
        public void setNavigationBarColor(int color) {} }; }
    static void openApp(android.os.Bundle saved) {
      ZembWindow app = new ZembWindow() {
        public android.view.Window getWindow() { return around(new android.view.View()); } };
      app.onCreate(saved);
      System.out.println(app.getIntent().getAction()); }
    static void openSheetWithField() {
      android.view.View sheet = new android.view.View();
      LateKeyboard.IN_SHEETS.onExtraWindowCreate(around(sheet));
      sheet.focused = new android.widget.EditText();
      sheet.observer.views.onGlobalFocusChanged(null, sheet.focused);
      // The person leaves the app, too, and comes back.
      for (boolean hasFocus : new boolean[] {true, false, true}) {
        sheet.hasWindowFocus = hasFocus;
        sheet.observer.window.onWindowFocusChanged(hasFocus); } } }`,
  // Made of the icon in app.config.ts.
  'app.zemb.kdl.R':
    'class R { public static class drawable { public static final int notification_icon = 1; } }',
};

/**
 * spawnSync does not throw when there is no javac: its status is then null, which is not 0, so the
 * constant is false. It has to be known while the file loads, because skipIf decides when the test
 * is declared. The java command is not asked for separately; the first test expects it beside
 * javac.
 */
const hasCompiler = spawnSync('javac', ['-version']).status === 0;
/**
 * This one folder holds the Java sources, the compiled classes and the made-up cache. It is made
 * while the file loads, so it is there even when the first test is skipped, and afterAll can
 * remove it without asking whether it exists.
 */
const folder = mkdtempSync(join(tmpdir(), 'zemb-java-'));
afterAll(() => rmSync(folder, { recursive: true }));

// The steps depend on their order: write, compile, fill the cache with files of known ages, run
// Start once, compare. In the stubs startForeground and startForegroundService throw an
// IllegalStateException, and the network callbacks throw too, so the service has to survive all of
// that. Start then delivers the alarm that AlarmManager.next remembers, and startService prints
// "looks in". An alarm set with setAndAllowWhileIdle is not remembered, so it would not do.
test.skipIf(!hasCompiler)(
  'our Android code compiles, drops old files, keeps its cookies, opens a late keyboard once, and looks in again',
  () => {
    const standins = Object.entries(STANDINS).map(([name, code]) => {
      // A public type has to be in a file of its own name, and the folders follow its package:
      // android.net.Uri becomes android/net/Uri.java.
      const file = join(folder, `${name.replaceAll('.', '/')}.java`);
      mkdirSync(dirname(file), { recursive: true });
      // The package is all before the last dot, and public is put in front of the code:
      // android.net.Network gives "package android.net;" and "public class Network {}". So an
      // entry must begin with its class, interface or enum, without public. Types from other
      // packages must be written out in full, as there is no place for an import.
      writeFileSync(file, `package ${name.slice(0, name.lastIndexOf('.'))};\npublic ${code}`);
      return file;
    });
    // Just the folder itself is listed, not what lies in folders within it, and every name goes to
    // javac. Anything but .java files in there would make the command fail.
    const own = readdirSync(SOURCES).map((file) => join(SOURCES, file));
    const classes = join(folder, 'out');
    // With release 17 the code may use the language and library of Java 17 and nothing newer,
    // whatever newer JDK is installed; an older one refuses the option. Stubs and own sources go
    // in together, since they refer to each other: Start calls OldFiles, and the sources name the
    // stubs. With pipe, what javac complains of becomes part of the thrown error.
    const compile = () =>
      execFileSync('javac', ['--release', '17', '-d', classes, ...standins, ...own], { stdio: 'pipe' });
    // This call does the compiling, so the run of Start further down needs it for its classes, not
    // only for its verdict. A method or signature that the sources use and the stubs lack shows up
    // here.
    expect(compile).not.toThrow();

    // Start receives this path as its only argument. It hands the parent, which is the temporary
    // folder, to LargePhoto as the cache directory, so a file made there does not turn up among
    // what is left in here.
    const cache = join(folder, 'cache');
    // 86,400,000 milliseconds are 24 hours. What the test expects changes between 6 and 8 days, so
    // the seconds that a run takes make no difference.
    const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000);
    // Puts an empty file into the cache and makes it look the given number of days old, together
    // with the folder it lies in. Empty is enough, as the list at the end compares names alone.
    // The path may name folders that are not there yet.
    const put = (path: string, days: number) => {
      const file = join(cache, path);
      mkdirSync(dirname(file), { recursive: true });
      writeFileSync(file, '');
      // Writing a file renews the time of its folder, so the times are set last. Without the
      // folder's own date, incoming-shares/old would look new while its photo looks old. A later
      // file in the same folder dates the folder again: ImagePicker ends at 6 days, though
      // old.jpeg in it stays at 8.
      for (const each of [file, dirname(file)]) utimesSync(each, daysAgo(days), daysAgo(days));
    };
    // This one lies in the cache itself, outside any of the named folders, and has to be gone
    // after the run.
    put('old.mp4', 8);
    // Its folder will also get a new.jpeg. One goes and the other stays, which shows that the age
    // of the single file decides there and not that of the folder.
    put('ImagePicker/old.jpeg', 8);
    // A share has a folder of its own. Here file and folder have the same age, so the test does
    // not tell which of the two the Java code looks at.
    put('incoming-shares/old/1.jpg', 8);
    // The same file name in a neighbouring folder, two days younger, has to stay. So the cleaning
    // may not take all of incoming-shares once something in it is too old.
    put('incoming-shares/new/1.jpg', 6);
    put('ImagePicker/new.jpeg', 6);
    // As old as the three that go, and yet it stays: files in zemb-messages are kept longer.
    put('zemb-messages/old.jpg', 8);
    // 31 days are too many in this folder too. Together with the one before, it places the limit
    // for zemb-messages between 8 and 31 days; the test does not pin it down any closer.
    put('zemb-messages/older.jpg', 31);
    const heard = execFileSync('java', ['-cp', classes, 'app.zemb.kdl.Start', cache], { encoding: 'utf8' });
    // Of ten bits a colour some systems write nothing.
    const deepPhoto = ['JPEG of ARGB_8888'];
    // A window that is made anew does not open once more what it began with.
    const rest = ['keyboard', 'a link', 'android.intent.action.MAIN', 'looks in', 'stays away', 'looks in'];
    // What the app sends again by itself goes out on another line, and soon enough for that.
    const deadLine = ['waits 12', 'another line'];
    // Order and number of lines both count. The photo line shows that the bitmap was copied first,
    // since the stub decodes to RGBA_1010102 and prints the format it compresses. "waits 12" is
    // the read timeout in seconds, and "another line" means a new connection pool after a call
    // timed out. The keyboard comes once, though the window gains focus twice. A first start keeps
    // "a link", and one with saved state has the MAIN action instead. The last three come from
    // lookIn(true), lookIn(false) and startPhone.
    expect(heard.trim().split('\n')).toEqual([...deepPhoto, ...deadLine, ...rest]);
    const left = readdirSync(cache, { recursive: true, encoding: 'utf8' });
    // The pattern wants a dot and letters at the end, which leaves the folders out, so an emptied
    // folder may remain or go. The order in which a directory is read is not fixed, hence the
    // sort; it goes by character code, which puts ImagePicker with its capital before
    // incoming-shares. Of the seven files made, the four others have to be gone.
    expect(left.filter((name) => /\.\w+$/.test(name)).sort()).toEqual([
      'ImagePicker/new.jpeg',
      'incoming-shares/new/1.jpg',
      'zemb-messages/old.jpg',
    ]);
  },
);

// The stubs alone would let code compile against a method that React Native does not have. So the
// method names in the com.facebook stubs are looked up in the source file of their type. Names
// alone are compared: a changed parameter, return type or visibility goes unnoticed, and so does a
// field.
test('whatever our Android code names of React Native is there', () => {
  const sources = 'node_modules/react-native/ReactAndroid/src/main/java';
  // The Android, androidx and OkHttp stubs are left out, as are Start and R, because this folder
  // is searched for React Native's own types. Nothing in this file compares the others with the
  // real ones.
  const named = Object.entries(STANDINS).filter(([type]) => type.startsWith('com.facebook.'));
  const absent = named.flatMap(([type, code]) => {
    // com.facebook.react.bridge.Promise becomes com/facebook/react/bridge/Promise below the
    // sources, still without an ending, since the type may be in Kotlin or in Java.
    const path = join(sources, type.replaceAll('.', '/'));
    // Kotlin is tried first, then Java. When there is neither, readFileSync throws and names the
    // .java path, which is how a type that was removed or moved shows up.
    const source = readFileSync(existsSync(`${path}.kt`) ? `${path}.kt` : `${path}.java`, 'utf8');
    // The pattern takes a word before an opening bracket and drops a leading get: getReactHost(
    // gives ReactHost. A word after "new " or a dot is a use, not a declaration, and is passed
    // over. The type's own name is a constructor and goes too. The rest must stand in the source
    // before a bracket, or after val or var, in any case of letters: "val currentReactContext"
    // satisfies getCurrentReactContext. Only that one file is searched, so a method that the type
    // merely inherits has to be in the stub of the type that declares it.
    return (
      [...code.matchAll(/(?<!new |\.)\b(?:get)?(\w+)\(/g)]
        .filter(([, name]) => !type.endsWith(`.${name}`))
        // Kotlin declares a property where Java calls a getter.
        .filter(([, name]) => !new RegExp(`(\\b|get)${name}\\(|va[lr] ${name}\\b`, 'i').test(source))
        .map(([, name]) => `${type}.${name}`)
    );
  });
  // On a failure the list shows what is absent from all types at once. The names appear without
  // their get, so an entry that ends in ReactHost.CurrentReactContext means
  // getCurrentReactContext.
  expect(absent).toEqual([]);
  // Without any types to look up, the check above would pass and prove nothing, for instance after
  // a change to the names in STANDINS. This makes sure that a good number were compared.
  expect(named.length).toBeGreaterThan(20);
});

// The two sides know these tasks and events by mere strings, so neither compiler notices when they
// differ. The test goes one way: a name in the Java code must be in the app's code, while a name
// that only the app has passes.
test('the tasks and events of the Android code are those that the app listens for', () => {
  // Reads the .java and .ts files of a folder, those in folders within it included, as one text. A
  // .tsx file does not match the pattern, so a name used just there would be reported as absent.
  // The parameter hides the temporary folder of the same name. join puts a comma between files,
  // which no name can reach across.
  const codeOf = (folder: string) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((file) => /\.(java|ts)$/.test(file))
      .map((file) => readFileSync(join(folder, file), 'utf8'))
      .join();
  // Takes strings in double quotes that consist of zemb, a dot or a capital, and then letters,
  // digits or underscores up to the closing quote. "zembDone" and "zemb.Done" would count;
  // "zemb-messages" would not, nor would a name with a second dot. A name put together from parts
  // is not seen either.
  const named = [...codeOf(SOURCES).matchAll(/"(zemb[.A-Z]\w+)"/g)].map(([, name]) => name);
  const app = codeOf('src/platform');
  // The quotes are part of what is searched, so a longer name that begins the same does not count:
  // zembDo is not found in 'zembDone'. The app therefore has to write the name in single quotes,
  // not in double ones or a template, and somewhere below src/platform.
  expect(named.filter((name) => !app.includes(`'${name}'`))).toEqual([]);
  // Should the sources or the pattern change so that no names are found, the comparison above
  // would pass with nothing to compare. A name that occurs twice counts twice, and at least four
  // finds are asked for.
  expect(named.length).toBeGreaterThan(3);
});
