export function onUncaught(handler: (error: unknown, fatal?: boolean) => void): boolean {
  window.addEventListener('error', (event) => handler(event.error ?? event.message));
  return true;
}
