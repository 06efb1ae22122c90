type Handler = (error: unknown, fatal?: boolean) => void;

declare const ErrorUtils: { setGlobalHandler(handler: Handler): void } | undefined;

/** Takes over every uncaught script error; false where the runtime offers no such handler. */
export function onUncaught(handler: Handler): boolean {
  if (typeof ErrorUtils === 'undefined') return false;
  ErrorUtils.setGlobalHandler(handler);
  return true;
}
