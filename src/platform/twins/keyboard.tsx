export { KeyboardProvider, KeyboardRoom, KeyboardScroll } from '../keyboard.web';
