import { numberOf } from '@/ui/numbers';
import type { SpecForm } from '../kit';
import type { QualityPoint, QualityPointInput } from '../qualityPoints';
import { emptySpec, specBody, specForms } from './specs';

export type PointForm = Omit<QualityPointInput, 'operation_name' | 'instructions' | 'sample_n' | 'specs'> & {
  product_name: string | null;
  operation_name: string;
  instructions: string;
  sample_n: string;
  specs: readonly SpecForm[];
};
export const START: PointForm = {
  ...{ name: '', point_type: 'final', product_id: null, product_name: null, category_id: null, operation_name: '' },
  ...{ frequency: 'every_lot', sample_n: '10', instructions: '', active: true, specs: [emptySpec()] },
};
export const toForm = (point: QualityPoint): PointForm => ({
  name: point.name,
  point_type: point.point_type,
  product_id: point.product_id,
  product_name: point.product_name,
  category_id: point.category_id,
  operation_name: point.operation_name ?? '',
  frequency: point.frequency,
  sample_n: String(point.sample_n || 1),
  instructions: point.instructions ?? '',
  active: point.active,
  specs: point.specs.length > 0 ? specForms(point.specs) : START.specs,
});
export const toBody = ({ product_name: _, ...form }: PointForm): QualityPointInput => ({
  ...form,
  name: form.name.trim(),
  operation_name: form.operation_name.trim() || null,
  sample_n: form.frequency === 'sample' ? Math.max(1, numberOf(form.sample_n)) : 1,
  specs: form.specs.filter(({ name }) => name.trim()).map(specBody),
  instructions: form.instructions.trim() || null,
});
