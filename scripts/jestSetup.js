require('./lacking')();

// A timer that a test leaves behind, such as that of an app the test has ended, must not keep the run alive.
for (const name of ['setTimeout', 'setInterval']) {
  const real = globalThis[name];
  globalThis[name] = (...args) => {
    const timer = real(...args);
    timer.unref?.();
    return timer;
  };
}
