const { AndroidConfig, withAndroidManifest, withMainActivity, withMainApplication } = require('expo/config-plugins');

const ONE_SHOT = `    // Without this the HTTP client sends a request again by itself when a reused connection breaks after the server has
    // done the work: one press would book twice. A body that can be read once is sent once; reads still repeat.
    OkHttpClientProvider.setOkHttpClientFactory {
      OkHttpClientProvider.createClientBuilder()
        .addInterceptor { chain ->
          val request = chain.request()
          val body = request.body ?: return@addInterceptor chain.proceed(request)
          val once = object : RequestBody() {
            override fun contentType() = body.contentType()
            override fun contentLength() = body.contentLength()
            override fun isOneShot() = true
            override fun writeTo(sink: BufferedSink) = body.writeTo(sink)
          }
          chain.proceed(request.newBuilder().method(request.method, once).build())
        }
        .build()
    }
`;
const IMPORTS = ['com.facebook.react.modules.network.OkHttpClientProvider', 'okhttp3.RequestBody', 'okio.BufferedSink'];

/** No write is sent twice by the phone's HTTP client. */
const withWritesSentOnce = (config) =>
  withMainApplication(config, (app) => {
    const { contents } = app.modResults;
    const start = /^.*loadReactNative\(this\)/m;
    if (!start.test(contents)) throw new Error('MainApplication starts React Native in another way');
    app.modResults.contents = contents
      .replace(start, (line) => ONE_SHOT + line)
      .replace(/^import /m, () => `${IMPORTS.map((name) => `import ${name}\n`).join('')}import `);
    return app;
  });

const LINE_END = `  private val presses = setOf(KeyEvent.KEYCODE_ENTER, KeyEvent.KEYCODE_NUMPAD_ENTER, KeyEvent.KEYCODE_SPACE)
  private var typed = 0L

  // A scanner types wherever the focus is. Without a text field its first key moves that to the first button of the
  // screen, such as "Back", and its line end would press it, as would a blank. Who gets there with a keyboard is slower.
  override fun dispatchKeyEvent(event: KeyEvent): Boolean {
    if (event.keyCode !in presses) typed = event.eventTime
    else if (currentFocus !is EditText && event.eventTime - typed < 100) return true
    return super.dispatchKeyEvent(event)
  }

`;

/** A code that is scanned without a cursor presses nothing. */
const withLineEndsKept = (config) =>
  withMainActivity(config, (activity) => {
    const { contents } = activity.modResults;
    const start = /^class MainActivity : ReactActivity\(\) \{\n/m;
    if (!start.test(contents)) throw new Error('MainActivity begins in another way');
    activity.modResults.contents = contents
      .replace(start, (line) => line + LINE_END)
      .replace(/^import /m, () => 'import android.view.KeyEvent\nimport android.widget.EditText\nimport ');
    return activity;
  });

/** What must not rebuild the screens, and with them every half-filled form: a scanner that connects or falls asleep. */
const KEPT = ['navigation', 'touchscreen'];

const withScreensKept = (config) =>
  withAndroidManifest(config, (android) => {
    const { $ } = AndroidConfig.Manifest.getMainActivityOrThrow(android.modResults);
    const listed = $['android:configChanges']?.split('|') ?? [];
    $['android:configChanges'] = [...new Set([...listed, ...KEPT])].join('|');
    return android;
  });

module.exports = (config) => withScreensKept(withLineEndsKept(withWritesSentOnce(config)));
