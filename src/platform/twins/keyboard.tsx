export { KeyboardFoot, KeyboardProvider, KeyboardRoom, KeyboardScroll } from '../keyboard.web';
