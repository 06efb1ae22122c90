export { onBack } from '../back';
