export { KeyboardFoot, KeyboardProvider, KeyboardRoom, KeyboardScroll } from '../keyboard.web';

export const focusIsTaken = () => false;
export const focusInPlace = (field: { focus: () => void } | null) => field?.focus();
export const dropFocus = () => {};
