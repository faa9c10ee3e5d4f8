package app.zemb.kdl;

import com.facebook.react.ReactPackage;
import com.facebook.react.bridge.NativeModule;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.modules.network.NetworkingModule;
import com.facebook.react.modules.network.OkHttpClientProvider;
import com.facebook.react.uimanager.ViewManager;
import java.util.Collections;
import java.util.List;
import java.util.concurrent.TimeUnit;

public final class ZembPackage implements ReactPackage {
  /**
   * React Native waits for ever. A connection that dies without a word, as in a lift or a tunnel, would never answer what
   * was sent on it, and every later call and picture would take the same one.
   */
  private static void keepCallsMoving() {
    OkHttpClientProvider.setOkHttpClientFactory(() ->
        OkHttpClientProvider.createClientBuilder()
            // Of a server's addresses the first may lead nowhere, and a read has eight seconds for them all.
            .connectTimeout(5, TimeUnit.SECONDS)
            // The server waits as long for a phone that has lost its line for a while.
            .writeTimeout(2, TimeUnit.MINUTES)
            .readTimeout(2, TimeUnit.MINUTES)
            .build());
    NetworkingModule.setCustomClientBuilder(calls -> {
      // A ping waits behind what an upload has handed over. Sockets have none: it would wake a sleeping phone.
      calls.pingInterval(30, TimeUnit.SECONDS);
      // Of the usual five, a few photos on their way would leave none for what is read meanwhile.
      calls.build().dispatcher().setMaxRequestsPerHost(12);
    });
  }

  @Override
  public List<NativeModule> createNativeModules(ReactApplicationContext context) {
    keepCallsMoving();
    return Collections.singletonList(new ZembModule(context));
  }

  @Override
  public List<ViewManager> createViewManagers(ReactApplicationContext context) {
    return Collections.emptyList();
  }
}
