import { type ReactNode, useState } from 'react';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { FormScreen, PAGE_END } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { useAnyForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { deliveryErr } from './errors';
import { type DeliverySettings, fetchDeliverySettings, saveDeliverySettings } from './settings';
import { useDeliveryText } from './text';

/** A part of the delivery settings as a form. */
export function useSettingsForm<F extends object>(toForm: (settings: DeliverySettings) => F, empty: F) {
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'delivery.dispatch', 'wholesale.upload'));
  const record = useAnyForm(fetchDeliverySettings, toForm, empty, { errorText: deliveryErr });
  const [saved, setSaved] = useState(false);
  const change = (next: Partial<F>) => {
    setSaved(false);
    record.set(next);
  };
  /** `wrong` names a figure that can't be sent. */
  const save = (wrong: string | false | undefined, body: Partial<DeliverySettings>) => {
    if (wrong) return record.refuse(wrong);
    setSaved(false);
    const show = (settings: DeliverySettings) => {
      record.setData(settings);
      record.reset(); // what was typed is what it says now
      setSaved(true);
    };
    return record.act('save', () => saveDeliverySettings(body), show);
  };
  return { record, form: record.form, change, save, saved, may };
}

type Props = {
  of: Pick<ReturnType<typeof useSettingsForm>, 'saved' | 'may'> & Pick<Parameters<typeof FormScreen>[0], 'record'>;
  /** The texts of the form. */
  text: (key: 'save' | 'saved') => string;
  onSave: Press;
  children: ReactNode;
};

export function SettingsPage({ of: { record, saved, may }, text, onSave, children }: Props) {
  const { m } = useDeliveryText();
  return (
    <FormScreen
      saveLabel={text('save')}
      showAt={saved ? PAGE_END : null}
      onSave={onSave}
      record={record}
      disabled={!may}
    >
      <Sending value={!may || record?.sending === true}>{children}</Sending>
      {saved && <Notice tone="green" text={text('saved')} />}
      {!may && <Text style={kit.muted}>{m('read_only')}</Text>}
    </FormScreen>
  );
}
