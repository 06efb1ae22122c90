import { api, del, put } from '@/core/api';
import { pathId } from '@/core/paths';
import type { LabelElement, LabelTemplate } from './label/pdf';

/** The templates that come with the server and stay. */
export const BUILT_IN_TEMPLATE_IDS = [
  'xp58mm-58x40',
  'xp58mm-58x30',
  'xp-40x20',
  'xp58mm-58x25',
  'xp350b-60x40',
  'xp350b-40x30',
  'scale-58x40-plu',
  'scale-40x20-plu',
  'a4-grid',
];

type Sent = {
  id: string;
  name: string;
  page_w: number | string;
  page_h: number | string;
  elements?: LabelElement[] | null;
  is_default: boolean;
};

const fromApi = (t: Sent): LabelTemplate => ({
  id: t.id,
  name: t.name,
  pageW: Number(t.page_w),
  pageH: Number(t.page_h),
  elements: t.elements ?? [],
  isDefault: t.is_default,
});

export const fetchLabelTemplates = async () => (await api<Sent[]>('/label-templates')).map(fromApi);

export async function saveLabelTemplate({ id, name, pageW, pageH, elements, isDefault }: LabelTemplate) {
  const body: Sent = { id, name, page_w: pageW, page_h: pageH, elements, is_default: isDefault };
  return fromApi(await put<Sent>(`/label-templates/${pathId(id)}`, body));
}

export const deleteLabelTemplate = (id: string) => del(`/label-templates/${pathId(id)}`);

export function defaultElements(pageW: number, pageH: number): LabelElement[] {
  const w = pageW - 4;
  const near = (n: number) => Math.floor(n + 0.5);
  const box = (
    type: LabelElement['type'],
    x: number,
    y: number,
    w: number,
    h: number,
    fontSize: number,
    bold: boolean,
  ) => ({
    type,
    x,
    y,
    w,
    h,
    fontSize,
    bold,
    visible: true,
  });
  return [
    box('name', 2, 2, w, 6, 8, true),
    box('barcode', 2, 9, w, Math.max(10, pageH - 24), 8, false),
    box('price', 2, pageH - 10, near(0.6 * w), 7, 14, true),
    box('unit', 2 + near(0.62 * w), pageH - 8, near(0.38 * w), 5, 7, false),
  ];
}

export const newLabelTemplate = (): LabelTemplate => ({
  id: `tpl-${Date.now()}`,
  name: '',
  pageW: 60,
  pageH: 40,
  isDefault: false,
  elements: defaultElements(60, 40),
});

type Problem =
  { key: 'err_name' | 'err_page' } | { key: 'err_box' | 'err_outside' | 'err_font'; type: LabelElement['type'] };

/** The first thing that keeps a template from being saved. */
export function problem({ name, pageW, pageH, elements }: LabelTemplate): Problem | null {
  if (!name.trim()) return { key: 'err_name' };
  if (![pageW, pageH].every((side) => side >= 20 && side <= 200)) return { key: 'err_page' };
  for (const { type, x, y, w, h, fontSize } of elements) {
    if (x < 0 || y < 0 || w < 2 || h < 2) return { key: 'err_box', type };
    if (x + w > pageW + 0.01 || y + h > pageH + 0.01) return { key: 'err_outside', type };
    if (fontSize < 5 || fontSize > 48) return { key: 'err_font', type };
  }
  return null;
}
