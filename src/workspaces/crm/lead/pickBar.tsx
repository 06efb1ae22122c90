import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';
import { Button } from '@/ui/button';
import { ask, tell } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { PickerSheet } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useRecord } from '@/ui/useRecord';
import { crmErr } from '../errors';
import { bulkLeadOwner } from '../leads';
import type { CrmUser } from '../meta';
import { type PickStore, pickAll } from './picks';

type Props = { picks: PickStore; shown: readonly { id: string }[]; users: readonly CrmUser[]; onDone: () => void };

/** Gives the picked leads to one person, or to nobody. */
export function PickBar({ picks, shown, users, onDone }: Props) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const ids = useStore(picks, (now) => now.ids);
  const [open, setOpen] = useState(false);
  const { busy, refusal, act } = useRecord<never>(null, {
    errorText: (e, action) => crmErr(e, action, 'mobile.common.booked.maybe'),
  });
  if (!ids) return null;
  const count = t('crm.selected', { n: ids.size });
  const assign = async (owner: string | null) => {
    setOpen(false);
    const name = users.find(({ id }) => id === owner)?.name ?? t('crm.no_owner');
    if (!(await ask({ title: t('crm.assign_to'), message: `${count} → ${name}`, yes: t('crm.assign') }))) return;
    await act(
      'assign',
      () =>
        bulkLeadOwner([...ids], owner).catch((e) => {
          onDone(); // the answer may be lost, and the leads given
          throw e;
        }),
      ({ changed }) => {
        picks.setState({ ids: null });
        onDone();
        tell(t('crm.assign_to'), t('crm.assigned_n', { n: changed }));
      },
    );
  };
  return (
    <View style={[kit.foot, { paddingBottom: Math.max(bottom, 12) }]}>
      {refusal && <ErrorLine text={refusal} />}
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{count}</Text>
        <Tap
          onPress={() =>
            pickAll(
              picks,
              shown.map(({ id }) => id),
            )
          }
        >
          <Text style={kit.link}>{t('mobile.crm2.bulk.all_shown')}</Text>
        </Tap>
      </View>
      <Button
        icon="account-switch-outline"
        label={t('crm.assign_to')}
        disabled={ids.size === 0}
        busy={busy !== null}
        onPress={() => setOpen(true)}
      />
      <PickerSheet
        visible={open}
        title={t('crm.assign_to')}
        options={[{ id: null, label: t('crm.no_owner') }, ...users.map(({ id, name }) => ({ id, label: name }))]}
        onSelect={assign}
        onClose={() => setOpen(false)}
      />
    </View>
  );
}
