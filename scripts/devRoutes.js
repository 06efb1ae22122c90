// The routes as the development server puts them together: all layouts at once, which the router wants at the start, and
// each screen in a bundle of its own, so that a broken one hides no other.
const layouts = require.context('../src/app', true, /\/_layout\.tsx$/, 'sync');
const screens = require.context('../src/app', true, /\/(?!_layout\.)[^/]*\.tsx$/, 'lazy');

const isLayout = new Set(layouts.keys());
export const ctx = Object.assign((file) => (isLayout.has(file) ? layouts(file) : screens(file)), {
  keys: () => [...layouts.keys(), ...screens.keys()],
});
