import type { Company } from '../company';
import { uuid } from '../kit';
import { addGoods } from '../manufacturing/goods';

// What the technicians build in. Azerbaijani name | Russian name | unit | cost | price | in the main warehouse | in Xırdalan
const PARTS = {
  compressor: ['Soyuducu kompressoru 1/3 a.g.', 'Компрессор холодильный 1/3 л.с.', 'pcs', 148, 215, 6, 2],
  freon: ['Freon R404A', 'Фреон R404A', 'kg', 21.5, 34, 38.4, 0],
  thermostat: ['Termostat, vitrin üçün', 'Термостат для витрины', 'pcs', 17.8, 29, 14, 0],
  gasket: ['Qapı kipləyicisi 1.8 m', 'Уплотнитель двери 1,8 м', 'pcs', 9.6, 18, 22, 5],
  lamp: ['LED lampa, vitrin üçün 18 W', 'Лампа LED для витрины 18 Вт', 'pcs', 4.2, 8.5, 60, 0],
} as const;
export type Part = keyof typeof PARTS;
export const partId = (part: Part) => uuid(`product ${part}`);
export const addParts = (company: Company) => addGoods(company, PARTS, 'Elektrik');
