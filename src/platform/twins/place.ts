export { placeOf } from '../place';
