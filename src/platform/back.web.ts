const asked = new Set<() => boolean>();

/** Who makes the browser go to another page; null for the user. */
let mover: 'router' | 'us' | null = null;

const go = window.history.go.bind(window.history);
window.history.go = (steps) => {
  mover = 'router';
  go(steps);
};

/**
 * When a browser tells of "back", it has gone there, and the router follows without asking the screen. So the screen is asked
 * before the router hears of it; when it stays, the browser goes forward again.
 */
window.addEventListener('popstate', (event) => {
  const by = mover;
  mover = null;
  if (by === 'router') return;
  if (by === null) {
    if (![...asked].some((answers) => answers())) return;
    mover = 'us';
    go(1);
  }
  event.stopImmediatePropagation();
});

export function onBack(_isFirst: () => boolean, answers: () => boolean) {
  asked.add(answers);
  return () => void asked.delete(answers);
}
