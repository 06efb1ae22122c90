// What Android offers the app's script, as far as its screens need it to be drawn: a clock, the view manager, and a
// stand-in for each native module that does nothing where it is not told otherwise. `phone.ts` runs this in the app's
// own script context, where `host` is what lies outside: the network, SQLite, and whoever wants to know of faults.
(() => {
  const { host } = globalThis;
  // Scripts that run later in this context no longer find `host` by name; the functions below keep
  // it through their closure.
  delete globalThis.host;
  const nothing = () => {};
  /** An object that answers to every name: with what is given here, else with what `make` makes of the name. */
  const anything = (given, make) =>
    new Proxy(given, {
      // Checks with `in` succeed for any name, so code that tests for a member before using it
      // goes on.
      has: () => true,
      get(target, name) {
        if (name in target) return target[name];
        // If `then` were answered with a function, awaiting such an object would take it for a
        // promise and might never end. The other names would mislead JSON.stringify and module
        // interop in a similar way.
        if (typeof name === 'symbol' || /^(then|toJSON|__esModule)$/.test(name)) return undefined;
        // What was made is stored, so a second read gives the same function or class. An undefined
        // result is remembered too.
        target[name] = make(name);
        return target[name];
      },
    });

  // ---------------------------------------------------------------- the clock
  // It stands still while the app works and then jumps to what is due next, so that nobody waits for a delay.
  const started = Date.now();
  const tasks = new Map();
  // The clock counts milliseconds from 0. `lastTask` numbers the timers and also feeds the uuids
  // further down.
  let [now, lastTask] = [0, 0];
  const plan = (delay, work, every) => {
    // A missing, negative or unreadable delay counts as 0. At 100 on the clock, a delay of 250 is
    // due at 350.
    tasks.set(++lastTask, { due: now + Math.max(0, Number(delay) || 0), work, every });
    return lastTask;
  };
  const cancel = (id) => tasks.delete(id);
  const phone = {
    now: () => now,
    /** Does what is due first, if it is due by then. */
    step(until) {
      let next;
      // The earliest task wins, and of two due at once the one that stands first in the map,
      // because an equal time does not replace `next`. For the first task `next?.due` is
      // undefined, the comparison is false, and it is taken.
      for (const [id, task] of tasks) if (task.due <= until && !(task.due >= next?.due)) next = { id, ...task };
      if (!next) return false;
      tasks.delete(next.id);
      now = Math.max(now, next.due);
      // An interval is planned again under its old id before its work runs, so that clearInterval
      // called from within the work finds it and ends it.
      if (next.every) tasks.set(next.id, { ...next, due: now + next.every });
      try {
        next.work();
      } catch (e) {
        // A failing task is reported and still counts as done, so the caller can go on stepping.
        host.fault(`uncaught: ${e?.stack ?? e}`);
      }
      return true;
    },
  };
  // The app's time follows the clock above: after a jump of 5000 it reads five seconds later,
  // though hardly any time has passed.
  Date.now = () => started + now;
  const frame = (work) => plan(16, () => work(now));
  const idle = (work) => plan(1, () => work({ didTimeout: false, timeRemaining: () => 50 }));
  Object.assign(globalThis, {
    setTimeout: (work, delay, ...values) => plan(delay, () => work(...values)),
    // The repeat is at least 16, since 0 would read as "does not repeat". With a delay of 5 the
    // first run comes after 5 and the others 16 apart.
    setInterval: (work, delay, ...values) => plan(delay, () => work(...values), Math.max(16, delay || 0)),
    setImmediate: (work, ...values) => plan(0, () => work(...values)),
    requestAnimationFrame: frame,
    requestIdleCallback: idle,
    clearTimeout: cancel,
    clearInterval: cancel,
    clearImmediate: cancel,
    cancelAnimationFrame: cancel,
    cancelIdleCallback: cancel,
    // Microtasks go round the clock: they run as soon as the current work ends, without a step.
    queueMicrotask: (work) => void Promise.resolve().then(work),
    nativePerformanceNow: () => now,
  });

  // ---------------------------------------------------------------- the runtime
  Object.assign(globalThis, {
    RN$Bridgeless: true,
    RN$isRuntimeReady: () => true,
    RN$registerCallableModule: (name, make) => {
      // The factory is kept under the module's own name; `open` later calls `phone.AppRegistry()`
      // this way.
      phone[name] = make;
    },
    RN$notifyOfFatalException: (e) => host.fault(`uncaught: ${e?.stack ?? e}`),
    RN$handleException: (e) => {
      if (!/^console\.error/.test(e?.message)) host.fault(`uncaught: ${e?.stack ?? e}`); // that has been told already
      return true;
    },
    nativeLoggingHook: (message, level) => {
      // Levels below 2, plain logs and infos, are dropped.
      if (level >= 2) host.fault(`${level === 2 ? 'warning' : 'error'}: ${message}`);
    },
    HermesInternal: { hasPromise: () => true, useEngineQueue: () => true, getRuntimeProperties: () => ({}) },
    jest: {}, // animations then run in this script: there is no second one
  });

  /** The router tells where the app is. What is meant for the second script that draws animations is not copied. */
  let define;
  // Metro's bundle assigns `__d` and then defines its modules through it. The setter catches that
  // assignment, so that each factory is wrapped before it is registered.
  Object.defineProperty(globalThis, '__d', {
    get: () => define,
    set(real) {
      define = (factory, ...rest) => {
        const run = (...values) => {
          factory(...values);
          // Metro passes the module object as the fifth argument of a factory. Its exports can be
          // looked at only now that the factory has run.
          const [module] = values.slice(4);
          if (module.exports?.storeRef) phone.router = module.exports.store;
          if (module.exports?.createSerializable)
            module.exports = Object.create(module.exports, { createSerializable: { value: () => ({}) } });
        };
        real(run, ...rest);
      };
    },
  });

  /** The app shows its own page for an error that nobody caught; here it is a fault all the same. */
  let errors;
  // The reporters are wrapped at the moment the app installs them. Each still calls the real one
  // after telling the host, so the app's own error page appears as well.
  Object.defineProperty(globalThis, 'ErrorUtils', {
    get: () => errors,
    set(utils) {
      errors = utils;
      for (const name of ['reportError', 'reportFatalError']) {
        const report = utils[name];
        utils[name] = (e) => {
          host.fault(`uncaught: ${e?.stack ?? e}`);
          report(e);
        };
      }
    },
  });

  // ---------------------------------------------------------------- React Native's modules
  const size = { width: 1080, height: 2220, scale: 3, fontScale: 1, densityDpi: 480 };
  const insets = { top: 24, right: 0, bottom: 16, left: 0 };
  // The page in layout units: 1080 by 2220 pixels at a scale of 3 make 360 by 740. Keep it in step
  // with `size`.
  const frameOfPage = { x: 0, y: 0, width: 360, height: 740 };
  const CONSTANTS = {
    PlatformConstants: { reactNativeVersion: { major: 0, minor: 86, patch: 3 }, Version: 35, Release: '15' },
    DeviceInfo: {
      Dimensions: { window: size, screen: size, windowPhysicalPixels: size, screenPhysicalPixels: size },
      isEdgeToEdge: true,
    },
    SourceCode: { scriptURL: 'assets://index.android.bundle' },
    AppState: { initialAppState: 'active' },
    StatusBarManager: { HEIGHT: 24 },
    I18nManager: { isRTL: false, doLeftAndRightSwapInRTL: true, localeIdentifier: 'az_AZ' },
    BlobModule: { BLOB_URI_SCHEME: 'content', BLOB_URI_HOST: 'blobs' },
    RNCSafeAreaContext: { initialWindowMetrics: { insets, frame: frameOfPage } },
  };
  // The default for a member nobody described: names ending in "Sync" give null at once, others a
  // promise of null, and the listener calls give nothing.
  const answer = (name) => {
    if (/^(addListener|removeListeners)$/.test(name)) return nothing;
    return () => (/Sync$/.test(name) ? null : Promise.resolve(null));
  };
  const MODULES = {
    NativeReactNativeFeatureFlagsCxx: {}, // each flag stands as React Native sets it
    NativeMicrotasksCxx: { queueMicrotask: globalThis.queueMicrotask },
    NativeIdleCallbacksCxx: { requestIdleCallback: idle, cancelIdleCallback: cancel },
    IntentAndroid: anything({ getInitialURL: async () => `tarquen://${phone.address}` }, answer),
  };
  // "Dev(?!ice)" makes DevSettings absent but leaves DeviceInfo, whose constants are given above.
  const ABSENT = /DevTools|^(Dev(?!ice)|RedBox|LogBox|JS|Legacy|EX|Expo)|(Performance|Observer)Cxx$/; // all optional
  const modules = {};
  globalThis.__turboModuleProxy = (name) => {
    if (ABSENT.test(name)) return null;
    // Each module is made once, so whoever asks for the same name shares one object. A name
    // without an entry in CONSTANTS has empty constants.
    modules[name] ??= MODULES[name] ?? anything({ getConstants: () => CONSTANTS[name] ?? {} }, answer);
    return modules[name];
  };
  // The older way to reach modules goes through the same function and therefore meets the same
  // objects.
  globalThis.nativeModuleProxy = anything({}, globalThis.__turboModuleProxy);
  globalThis.__workletsModuleProxy = anything({}, () => (value) => ({ value }));

  // ---------------------------------------------------------------- Expo's modules
  class EventEmitter {
    _listeners = {};
    addListener(event, listener) {
      // Listeners are held in a set: adding the same function twice for an event calls it once.
      this._listeners[event] ??= new Set();
      this._listeners[event].add(listener);
      return { remove: () => this.removeListener(event, listener) };
    }
    removeListener(event, listener) {
      this._listeners[event]?.delete(listener);
    }
    removeAllListeners(event) {
      delete this._listeners[event];
    }
    emit(event, ...values) {
      for (const listener of this._listeners[event] ?? []) listener(...values);
    }
    listenerCount(event) {
      return this._listeners[event]?.size ?? 0;
    }
  }
  class NativeModule extends EventEmitter {}
  class SharedObject extends EventEmitter {
    release() {}
  }
  class SharedRef extends SharedObject {}

  class NativeResponse extends SharedObject {
    /**
     * Until `start` has its answer, the status reads -1 and the text is empty.
     */
    answer = { status: -1, statusText: '', headers: [], text: '' };
    get _rawHeaders() {
      return this.answer.headers;
    }
    get status() {
      return this.answer.status;
    }
    get statusText() {
      return this.answer.statusText;
    }
    get url() {
      return this.answer.url;
    }
    get redirected() {
      return false;
    }
    async text() {
      return this.answer.text;
    }
  }
  class NativeRequest extends SharedObject {
    constructor(response) {
      super();
      this.response = response;
    }
    async start(url, { method, headers }, body) {
      // Waits for the host's whole answer and then puts it in place at once, so the getters of the
      // response change together. The address asked for stands unless the host gives its own.
      this.response.answer = { url, ...(await host.fetch(url, method, headers, body)) };
    }
    cancel() {}
  }

  class NativeDatabase extends SharedObject {
    async initAsync() {
      // This must come first: the other methods work on the `db` that is opened here.
      this.db = host.openDatabase();
    }
    async execAsync(script) {
      this.db.exec(script);
    }
    async prepareAsync(statement, sql) {
      // The prepared statement is kept on the statement object, which is why its later calls can
      // ignore the database passed to them.
      statement.prepared = this.db.prepare(sql);
    }
  }
  class NativeStatement extends SharedObject {
    async runAsync(_db, params) {
      // Values are bound by position, in the order of their keys. SQLite has no boolean type, so
      // true goes in as 1 and false as 0.
      const values = Object.keys(params).map((i) => (typeof params[i] === 'boolean' ? Number(params[i]) : params[i]));
      if (this.prepared.reader) {
        // A statement that reads is run to its end here, with rows as arrays of values. The first
        // goes back with this result and the others wait for `getAllAsync`.
        this.rows = this.prepared.raw().all(...values);
        return { lastInsertRowId: 0, changes: 0, firstRowValues: this.rows[0] ?? [] };
      }
      const { lastInsertRowid, changes } = this.prepared.run(...values);
      return { lastInsertRowId: Number(lastInsertRowid), changes, firstRowValues: [] };
    }
    async getAllAsync() {
      // Leaves out the row that `runAsync` has already given: of three rows, this returns the last
      // two. It needs a reading statement that was run before.
      return this.rows.slice(1);
    }
    async getColumnNamesAsync() {
      return this.prepared.reader ? this.prepared.columns().map(({ name }) => name) : [];
    }
  }

  const manifest = { name: 'Tarquen ERP', slug: 'tarquen-erp', scheme: 'tarquen', extra: { maps: true, router: {} } };
  const GIVEN = {
    ExpoFetchModule: { NativeResponse, NativeRequest },
    ExpoSQLite: { NativeDatabase, NativeStatement, defaultDatabaseDirectory: '/data' },
    ExpoSecureStore: {
      // Secrets lie with the host and not in this script; a key that was never set reads as null.
      getValueWithKeyAsync: async (key) => host.kept[key] ?? null,
      setValueWithKeyAsync: async (value, key) => {
        host.kept[key] = value;
      },
      deleteValueWithKeyAsync: async (key) => {
        delete host.kept[key];
      },
    },
    ExponentConstants: { manifest: JSON.stringify(manifest), executionEnvironment: 'bare', statusBarHeight: 24 },
    ExpoLocalization: { getLocales: () => [{ languageTag: 'az-AZ', languageCode: 'az' }], getCalendars: () => [{}] },
    ExpoFontLoader: { getLoadedFonts: () => ['material-community'] },
    ExpoNetwork: { getNetworkStateAsync: async () => ({ isConnected: true, isInternetReachable: true }) },
    FileSystem: { cacheDirectory: 'file:///cache/', documentDirectory: 'file:///documents/' },
  };
  // Ids are countable rather than random: if the last task was 41, the next id ends in
  // 000000000042. Sharing the counter with the timers only leaves gaps in the numbers.
  const uuid = () => `00000000-0000-4000-8000-${String(++lastTask).padStart(12, '0')}`;
  globalThis.expo = {
    EventEmitter,
    NativeModule,
    SharedObject,
    SharedRef,
    uuidv4: uuid,
    uuidv5: uuid,
    getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
    modules: anything({}, (name) => {
      // These modules read as undefined, so code that looks for them finds none.
      if (/^(ExpoGo|ExpoUpdates|EXDev|DevMenu|ExpoDom|ExpoBlob)/.test(name)) return undefined;
      return anything(Object.assign(new NativeModule(), GIVEN[name]), (member) => {
        // A capital letter marks a class, such as one the app extends or creates; it is made once
        // per name.
        if (/^[A-Z]/.test(member)) return class extends SharedObject {};
        // Names ending in "Async" or beginning with get, set, start or run give a promise of null;
        // other calls return undefined.
        return () => (/Async$|^(get|set|start|run)/.test(member) ? Promise.resolve(null) : undefined);
      });
    }),
  };

  // ---------------------------------------------------------------- the views
  const node = (tag, view, props, handle, children = []) => ({ tag, view, props: props ?? {}, handle, children });
  // A clone keeps its tag and event handle, which is how `layOut` knows it for the same view. New
  // props are laid over the old ones. Without given children the list is copied, so that appending
  // to the clone leaves the old tree alone.
  const changed = (old, props, children) =>
    node(old.tag, old.view, { ...old.props, ...props }, old.handle, children ?? [...old.children]);
  const ROW = 60;
  let drawn = [];
  // Tags of views that were told their place already; clones share the tag and are not told again.
  let laidOut = new Set();
  let handle = nothing;

  /** Tells each new view its place, as the phone does once it stands: all stand below each other, in rows of one height. */
  function layOut(views, parent) {
    views.forEach(({ tag, view, props, handle: target, children }, i) => {
      if (!laidOut.has(tag)) {
        laidOut.add(tag);
        // Events are planned rather than sent at once, because React is still in the middle of its
        // commit when it hands over the tree.
        const tell = (event, data) => plan(0, () => handle(target, event, data));
        // The content of a scroll view is as high as its children together: 5 children make 300.
        // Another view counts as one row of 60.
        const rows = parent === 'RCTScrollView' ? children.length : 1;
        const height = view === 'RCTScrollView' ? 700 : rows * ROW;
        if (view === 'RNCSafeAreaProvider') tell('topInsetsChange', { insets, frame: frameOfPage });
        if (props.onLayout) tell('topLayout', { layout: { x: 0, y: i * ROW, width: 360, height } });
      }
      // Goes on below known views too, since a new child may hang under an old parent.
      layOut(children, view);
    });
  }
  globalThis.nativeFabricUIManager = anything(
    {
      createNode: (tag, view, _root, props, target) => node(tag, view, props, target),
      cloneNode: (old) => changed(old),
      cloneNodeWithNewChildren: (old) => changed(old, {}, []),
      cloneNodeWithNewProps: (old, props) => changed(old, props),
      cloneNodeWithNewChildrenAndProps: (old, props) => changed(old, props, []),
      appendChild: (parent, child) => {
        parent.children.push(child);
        return parent;
      },
      createChildSet: () => [],
      appendChildToSet: (set, child) => void set.push(child),
      // React hands over the complete tree each time, so it replaces the last one instead of being
      // merged into it.
      completeRoot: (_root, views) => {
        drawn = views;
        layOut(views);
      },
      registerEventHandler: (handler) => {
        handle = handler;
      },
      // Measuring gives the same box for any view, one row at the top left, whatever `layOut` has
      // told.
      measure: (_node, done) => done(0, 0, 360, ROW, 0, 0),
      measureInWindow: (_node, done) => done(0, 0, 360, ROW),
      getBoundingClientRect: () => [0, 0, 360, ROW],
      getRelativeLayoutMetrics: () => [0, 0, 360, ROW],
      unstable_DefaultEventPriority: 16,
      unstable_DiscreteEventPriority: 2,
      unstable_ContinuousEventPriority: 8,
      unstable_IdleEventPriority: 268435456,
      unstable_getCurrentEventPriority: () => 16,
    },
    () => nothing,
  );
  globalThis.__nativeComponentRegistry__hasComponent = () => true;

  Object.assign(phone, {
    // Surface 1 is the `rootTag` that `open` starts the app with; the two must agree.
    close: () => globalThis.RN$stopSurface(1),
    /** Starts the app with the address of a link. */
    open(address) {
      // Set before the app runs, because `getInitialURL` reads it from here when the router asks.
      phone.address = address;
      // Forgetting the tags lets the views of the new start be told their places.
      laidOut = new Set();
      phone.AppRegistry().runApplication('main', { rootTag: 1, initialProps: {}, fabric: true });
    },
    /** The texts on the screen, and whether each stands in a text view, without which the app ends. */
    texts() {
      const found = [];
      const collect = (views, parent) => {
        for (const { view, props, children } of views) {
          // A raw text directly under an RCTText counts as inside, one under an RCTView does not.
          if (view === 'RCTRawText') found.push({ text: String(props.text), inside: /Text/.test(parent) });
          collect(children, view);
        }
      };
      collect(drawn, '');
      return found;
    },
  });
  // Whoever runs the script gets this object as its value, and moves the app on by calling `step`.
  return phone;
})();
