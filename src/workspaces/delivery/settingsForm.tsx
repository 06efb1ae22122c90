import { type ReactNode, useState } from 'react';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { FormScreen, PAGE_END } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { useAction } from '@/ui/useAction';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
import { type DeliverySettings, fetchDeliverySettings, saveDeliverySettings } from './settings';
import { deliveryError, useDeliveryText } from './text';

/** A part of the delivery settings as a form. */
export function useSettingsForm<F extends object>(toForm: (settings: DeliverySettings) => F, empty: F) {
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'delivery.dispatch', 'wholesale.upload'));
  const loaded = useFresh(fetchDeliverySettings, { focus: false, errorText: deliveryError });
  const { form, set } = useFill(loaded.data, toForm, empty, true);
  const [saved, setSaved] = useState(false);
  const { busy, error, setError, run } = useAction(deliveryError);
  useStay(busy !== null);
  const change = (next: Partial<F>) => {
    setSaved(false);
    set(next);
  };
  /** `wrong` names a figure that can't be sent. */
  const save = (wrong: string | false | undefined, body: Partial<DeliverySettings>) => {
    if (wrong) return setError(wrong);
    return run('save', async () => {
      setSaved(false);
      loaded.setData(await saveDeliverySettings(body));
      setSaved(true);
    });
  };
  return { loaded, form, change, save, saved, may, busy: busy !== null, off: !may || busy !== null, error };
}

type Props = {
  of: Omit<ReturnType<typeof useSettingsForm>, 'form' | 'change' | 'save'>;
  /** The texts of the form. */
  text: (key: 'save' | 'saved') => string;
  onSave: Press;
  children: ReactNode;
};

export function SettingsPage({ of: { loaded, saved, may, busy, error }, text, onSave, children }: Props) {
  const { m } = useDeliveryText();
  if (!loaded.data) return <PageState error={loaded.error} onRetry={() => loaded.reload()} />;
  return (
    <FormScreen
      saveLabel={text('save')}
      showAt={saved ? PAGE_END : null}
      onSave={onSave}
      saving={busy}
      disabled={!may}
      error={error}
    >
      {children}
      {saved && <Notice tone="green" text={text('saved')} />}
      {!may && <Text style={kit.muted}>{m('read_only')}</Text>}
    </FormScreen>
  );
}
