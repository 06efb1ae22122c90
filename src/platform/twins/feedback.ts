import { phone } from './phone';

export const beep = () => void phone.beeps++;
export const tap = () => {};
