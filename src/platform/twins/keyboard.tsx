export { KeyboardFoot, KeyboardProvider, KeyboardRoom, KeyboardScroll } from '../keyboard.web';

export const focusIsTaken = () => false;
