import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { keysOf } from '@/core/mergeRows';
import { ToldError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { Across, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { isBadNumber, num, numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import type { LabelElement, LabelTemplate } from '@/workspaces/catalog/label/pdf';
import { LabelPreview } from '@/workspaces/catalog/label/preview';
import {
  BUILT_IN_TEMPLATE_IDS,
  defaultElements,
  deleteLabelTemplate,
  fetchLabelTemplates,
  newLabelTemplate,
  problem,
  saveLabelTemplate,
} from '@/workspaces/catalog/labelTemplates';

const BOX = ['x', 'y', 'w', 'h'] as const;
type EditableElement = Pick<LabelElement, 'type' | 'bold' | 'visible'> &
  Record<(typeof BOX)[number] | 'fontSize' | 'key', string>;
type Form = { id: string; name: string; pageW: string; pageH: string; isDefault: boolean; elements: EditableElement[] };

function toEditable(elements: readonly LabelElement[]): EditableElement[] {
  const keys = keysOf(elements, ({ type }) => type);
  return elements.map((e, i) => ({
    ...e,
    key: keys[i],
    x: String(e.x),
    y: String(e.y),
    w: String(e.w),
    h: String(e.h),
    fontSize: String(e.fontSize),
  }));
}
const toForm = (t: LabelTemplate): Form => ({
  ...t,
  pageW: String(t.pageW),
  pageH: String(t.pageH),
  elements: toEditable(t.elements),
});
const toTemplate = (f: Form): LabelTemplate => ({
  ...f,
  name: f.name.trim().slice(0, 40),
  pageW: num(f.pageW),
  pageH: num(f.pageH),
  elements: f.elements.map(({ key: _, ...e }) => ({
    ...e,
    x: numberOf(e.x),
    y: numberOf(e.y),
    w: numberOf(e.w),
    h: numberOf(e.h),
    fontSize: numberOf(e.fontSize) || 8,
  })),
});

export default function LabelTemplateEditor() {
  const { id } = useParams<{ id: string }>();
  return <Editor key={id} id={id} />;
}

function Editor({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/inventory/labels');
  const writes = useAuthStore((s) => hasPerm(s.claims, 'catalog.write'));
  const [fresh] = useState(newLabelTemplate);
  const isNew = id === 'new';
  const load = async () => {
    const found = (await fetchLabelTemplates()).find((one) => one.id === id);
    if (!found) throw new ToldError(t('mobile.inv2.lbl.not_found'));
    return found;
  };
  const record = useForm(isNew ? null : load, toForm, toForm(fresh), { rows: { elements: (element) => element } });
  const { form, set, refuse } = record;

  const template = toTemplate(form);
  const save = () => {
    const wrong = problem(template);
    if (wrong) {
      const name = 'type' in wrong ? t(`mobile.inv2.lbl.el_${wrong.type}`) : '';
      return refuse(t(`mobile.inv2.lbl.${wrong.key}`, { name }));
    }
    if (form.elements.some((e) => e.visible && isBadNumber(e.x, e.y, e.w, e.h, e.fontSize)))
      return refuse(t('mobile.crm2.bad_number'));
    return record.act('save', () => saveLabelTemplate(template), close);
  };
  const remove = async () => {
    const sure = await ask({
      title: t('mobile.inv2.lbl.delete_title'),
      message: t('mobile.inv2.lbl.delete_body', { name: form.name }),
      yes: t('common.delete'),
      danger: true,
    });
    if (sure) await record.act('delete', () => deleteLabelTemplate(form.id), close);
  };
  const change = (i: number, part: Partial<EditableElement>) =>
    set({ elements: form.elements.map((one, at) => (at === i ? { ...one, ...part } : one)) });
  const drawn = template.pageW > 0 && template.pageH > 0;

  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      disabled={!writes}
      onDelete={writes && !isNew && !BUILT_IN_TEMPLATE_IDS.includes(form.id) ? remove : undefined}
      deleteLabel={t('mobile.inv2.lbl.delete')}
    >
      <FormSection icon="label-outline" title={t('mobile.inv2.lbl.template')}>
        <Field
          label={t('mobile.inv2.lbl.name')}
          required
          maxLength={40}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <Across>
          <DecimalField label={t('mobile.inv2.lbl.page_w')} value={form.pageW} onChange={(pageW) => set({ pageW })} />
          <DecimalField label={t('mobile.inv2.lbl.page_h')} value={form.pageH} onChange={(pageH) => set({ pageH })} />
        </Across>
        <ToggleRow
          title={t('mobile.inv2.lbl.make_default')}
          subtitle={t('mobile.inv2.lbl.make_default_hint')}
          value={form.isDefault}
          onChange={(isDefault) => set({ isDefault })}
        />
      </FormSection>
      {drawn && (
        <>
          <LabelPreview template={template} />
          <Tap
            role="link"
            onPress={() => set({ elements: toEditable(defaultElements(template.pageW, template.pageH)) })}
          >
            <Text style={kit.link}>{t('mobile.inv2.lbl.reset_layout')}</Text>
          </Tap>
        </>
      )}
      {form.elements.map((element, i) => (
        <FormSection
          key={element.key}
          title={t(`mobile.inv2.lbl.el_${element.type}`)}
          subtitle={t('mobile.inv2.lbl.mm_hint')}
        >
          <ToggleRow
            title={t('mobile.inv2.lbl.visible')}
            value={element.visible}
            onChange={(visible) => change(i, { visible })}
          />
          {element.visible && (
            <>
              {[BOX.slice(0, 2), BOX.slice(2)].map(([one, other]) => (
                <Across key={one}>
                  <DecimalField
                    label={t(`mobile.inv2.lbl.f_${one}`)}
                    value={element[one]}
                    onChange={(text) => change(i, { [one]: text })}
                  />
                  <DecimalField
                    label={t(`mobile.inv2.lbl.f_${other}`)}
                    value={element[other]}
                    onChange={(text) => change(i, { [other]: text })}
                  />
                </Across>
              ))}
              <Across>
                <DecimalField
                  label={t('mobile.inv2.lbl.font')}
                  value={element.fontSize}
                  onChange={(fontSize) => change(i, { fontSize })}
                />
                <ToggleRow
                  title={t('mobile.inv2.lbl.bold')}
                  value={element.bold}
                  onChange={(bold) => change(i, { bold })}
                />
              </Across>
            </>
          )}
        </FormSection>
      ))}
    </FormScreen>
  );
}
