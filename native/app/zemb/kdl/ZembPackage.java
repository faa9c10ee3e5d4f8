package app.zemb.kdl;

import android.webkit.CookieManager;
import com.facebook.react.ReactPackage;
import com.facebook.react.bridge.NativeModule;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.modules.network.NetworkingModule;
import com.facebook.react.modules.network.OkHttpClientProvider;
import com.facebook.react.modules.websocket.WebSocketModule;
import com.facebook.react.uimanager.ViewManager;
import java.io.IOException;
import java.net.InetAddress;
import java.net.SocketTimeoutException;
import java.net.UnknownHostException;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.Collections;
import java.util.List;
import java.util.concurrent.TimeUnit;
import okhttp3.Call;
import okhttp3.ConnectionPool;
import okhttp3.Dns;
import okhttp3.EventListener;
import okhttp3.Interceptor;
import okhttp3.OkHttpClient;
import okhttp3.Protocol;
import okhttp3.Request;
import okhttp3.Response;

public final class ZembPackage implements ReactPackage {
  /** Those that the next call may take. */
  private static volatile ConnectionPool connections = new ConnectionPool();

  /**
   * React Native waits for ever. A connection that dies without a word, as in a lift or a tunnel, would never answer what
   * was sent on it, and every later call and picture would take the same one.
   */
  static void keepCallsMoving() {
    OkHttpClientProvider.setOkHttpClientFactory(() ->
        OkHttpClientProvider.createClientBuilder()
            // Of a server's addresses the first may lead nowhere, and a read has eight seconds for them all.
            .connectTimeout(5, TimeUnit.SECONDS)
            .dns(ZembPackage::addressesOf)
            // The server waits as long for a phone that has lost its line for a while.
            .writeTimeout(2, TimeUnit.MINUTES)
            // For pictures. After a phone's sleep all of them may wait for a line that is no longer there.
            .readTimeout(30, TimeUnit.SECONDS)
            .build());
    // For the server's first word alone, after which a socket may be silent. React Native waits for ever for it, and the task
    // that brings the notifications back is over after a minute.
    WebSocketModule.setCustomClientBuilder(sockets -> sockets.readTimeout(20, TimeUnit.SECONDS));
    NetworkingModule.setCustomClientBuilder(calls -> {
      ConnectionPool own = connections;
      OkHttpClient client = calls.connectionPool(own).build();
      // Of the usual five, a few photos on their way would leave none for what is read meanwhile.
      client.dispatcher().setMaxRequestsPerHost(12);
      calls.eventListener(new EventListener() {
        @Override
        public void callFailed(Call call, IOException failure) {
          // The next try would take the same dead connection again, or another that has rested as long. What is still on its
          // way on these may go on.
          if (failure instanceof SocketTimeoutException && own == connections) connections = new ConnectionPool();
        }
      });
      calls.addInterceptor(call -> send(call, client));
    });
  }

  /** In some networks none of the new kind leads anywhere. So the first one of the other kind comes second. */
  static List<InetAddress> addressesOf(String host) throws UnknownHostException {
    List<InetAddress> addresses = new ArrayList<>(Dns.SYSTEM.lookup(host));
    for (InetAddress address : addresses) {
      if (address.getClass() == addresses.get(0).getClass()) continue;
      addresses.remove(address);
      addresses.add(1, address);
      break;
    }
    return addresses;
  }

  static Response send(Interceptor.Chain call, OkHttpClient client) throws IOException {
    try {
      CookieManager.getInstance();
    } catch (RuntimeException away) {
      // Android's browser keeps the cookies, and is away for a moment at each of its updates, which also end every app that
      // uses it. React Native would send none, and whoever opened the app again at once would be signed out by the answer.
      throw new IOException(away);
    }
    Request request = call.request();
    boolean isReading = "GET".equals(request.method());
    boolean isShort = "application/json".equals(request.header("Accept"));
    if (isReading || isShort) {
      int limit = 60;
      // A read has eight seconds, in which it is tried once more.
      if (isReading && isShort) limit = 6;
      // What carries a key may come twice, and is sent again within twenty.
      else if (request.header("X-Zemb-Key") != null) limit = 12;
      return call.withReadTimeout(limit, TimeUnit.SECONDS).proceed(request);
    }
    // With the newer protocol all calls share a connection. They would wait there behind a photo on its way up and, if the line
    // dies under that, until the system gives the connection up, after a quarter of an hour. So a file goes out on one of its
    // own. React Native ends this call too, which it finds by its tag: but not one that it has ended before this.
    if (call.call().isCanceled()) throw new IOException("Canceled");
    return client.newBuilder()
        .protocols(Collections.singletonList(Protocol.HTTP_1_1))
        .readTimeout(2, TimeUnit.MINUTES)
        .build()
        .newCall(request)
        .execute();
  }

  @Override
  public List<NativeModule> createNativeModules(ReactApplicationContext context) {
    keepCallsMoving();
    return Arrays.asList(new ZembModule(context), new ZembLook(context));
  }

  @Override
  public List<ViewManager> createViewManagers(ReactApplicationContext context) {
    return Collections.emptyList();
  }
}
