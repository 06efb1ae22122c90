// The router prepares all routes of the app anew each time that it reads an address, which a cheap phone takes longer for
// than for drawing the screen. Given only the branch into which the address can lead it finds the same, at once.

type Screen = string | { path?: string; screens?: Screens; initialRouteName?: string };
export type Screens = Record<string, Screen>;
type Options = { screens?: Screens; path?: string };
type Parse = (path: string, options?: Options, segments?: string[]) => unknown;

/** What of the address is left below a screen; null when the screen can't be meant. */
function below(path: string, address: readonly string[]): readonly string[] | null {
  const pieces = path.split('/').filter((piece) => piece !== '' && !piece.startsWith('(')); // groups aren't in addresses
  for (const [i, piece] of pieces.entries()) {
    if (/^[:*]/.test(piece)) return address.slice(i); // any text, and any number of them
    if (piece !== address[i]) return null;
  }
  return address.slice(pieces.length);
}
const isOpen = (path: string) => /(^|\/)[:*]/.test(path);

/** The screens in which the address can end, and those in which they lie. */
export function branchOf(screens: Screens, address: readonly string[]): Screens {
  const kept: Screens = {};
  for (const [name, screen] of Object.entries(screens)) {
    const path = (typeof screen === 'string' ? screen : screen.path) ?? '';
    const rest = below(path, address);
    if (rest === null) continue;
    const whole = typeof screen === 'string' || !screen.screens || isOpen(path);
    kept[name] = whole ? screen : { ...screen, screens: branchOf(screen.screens as Screens, rest) };
  }
  return kept;
}

/** Where an address names a group or another app, the router sees all routes. */
const isPlain = (path: string) => !/[()%]|:\/\//.test(path.split(/[?#]/, 1)[0]);

export const withBranch =
  (parse: Parse): Parse =>
  (path, options, segments) => {
    if (!options?.screens || options.path || !isPlain(path)) return parse(path, options, segments);
    const address = path.split(/[?#]/, 1)[0].split('/').filter(Boolean);
    return parse(path, { ...options, screens: branchOf(options.screens, address) }, segments);
  };
