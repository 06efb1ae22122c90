import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { anyError, errorText } from '@/ui/errors';
import { SearchBox } from '@/ui/form';
import { NONE } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { PickerSheet } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord, useRowAction } from '@/ui/useRecord';
import { fetchCandidates, finder } from '@/workspaces/customers/assignments';
import { assignCustomer, fetchAssignments, unassignCustomer } from '@/workspaces/customers/customers';
import type { CustomerAssignment } from '@/workspaces/customers/records';

type AssignedProps = { agentId: string; row: CustomerAssignment; reload: () => unknown };

function Assigned({ agentId, row, reload }: AssignedProps) {
  const { t } = useTranslation();
  const { customer_id, customer_name: name, customer_phone: phone } = row;
  const { busy, act } = useRowAction(reload, {
    title: name || phone || NONE,
    errorText: (e) => anyError(e, 'delete'),
    row,
    still: async (signal) => (await fetchAssignments(agentId, signal)).some((one) => one.customer_id === customer_id),
  });
  const unassign = async () => {
    const sure = await ask({
      title: t('mobile.cust2.unassign_q', { name: name ?? '' }),
      yes: t('mobile.cust2.unassign'),
      no: t('mobile.admin_lists.no'),
      danger: true,
    });
    if (sure) await act('unassign', () => unassignCustomer({ agentId, customerId: customer_id }));
  };
  return (
    <View style={[kit.card, kit.row, styles.row]}>
      <View style={kit.fill}>
        <Text style={kit.title}>{name || NONE}</Text>
        {phone && <Text style={kit.muted}>{phone}</Text>}
      </View>
      <Tap name={t('mobile.cust2.unassign')} busy={busy !== null} onPress={unassign} style={styles.remove}>
        <Icon name="account-remove-outline" size={24} color={colors.danger} />
      </Tap>
    </View>
  );
}

export default function ExpeditorCustomers() {
  const { t } = useTranslation();
  const { id, name } = useParams<{ id: string; name?: string }>();
  const rows = useRecord(() => fetchAssignments(id), { question: id, focus: false });
  // There may be 50,000 of them: they come once the agent's own customers are on the screen.
  const candidates = useFresh(rows.data ? fetchCandidates : null, { focus: false });
  const [adding, setAdding] = useState(false);
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query);
  useHeader({
    title: name || t('mobile.cust2.expeditor'),
  });

  const openChoice = async () => {
    rows.refuse(null);
    try {
      if (!candidates.data) candidates.setData(await fetchCandidates());
      setAdding(true);
    } catch (e) {
      rows.refuse(errorText(e));
    }
  };
  const assign = (customerId: string) =>
    rows.act('save', async () => {
      try {
        await assignCustomer({ agentId: id, customerId });
      } catch (e) {
        if (!(e instanceof ApiError && e.status === 409)) throw e;
        const sure = await ask({
          title: t('mobile.cust2.reassign_q'),
          message: e.message,
          yes: t('mobile.cust2.reassign_yes'),
          no: t('mobile.admin_lists.no'),
        });
        if (sure) await assignCustomer({ agentId: id, customerId, reassign: true });
      }
    });

  const find = finder(rows.data ?? []);
  const own = new Set(rows.data?.map((row) => row.customer_id));
  const options = (candidates.data ?? [])
    .filter((one) => !own.has(one.id))
    .map((one) => ({ id: one.id, label: one.name || one.phone || NONE, sub: one.name ? one.phone : null }));
  return (
    <>
      <ListFrame
        items={rows.data && find(shownQuery)}
        keyOf={(row) => row.id}
        row={(row) => <Assigned agentId={id} row={row} reload={rows.reload} />}
        error={rows.refusal ?? rows.error}
        errorAbove={rows.data !== null}
        empty={t('mobile.cust2.assign_empty')}
        refreshing={rows.refreshing}
        onRefresh={() => rows.reload(true)}
        head={
          <>
            <SearchBox inset placeholder={t('mobile.mgmt.search_customers')} value={query} onChangeText={setQuery} />
            <Button
              label={t('mobile.cust2.assign_add')}
              icon="account-plus-outline"
              busy={candidates.busy || rows.busy !== null}
              onPress={openChoice}
            />
          </>
        }
      />
      <PickerSheet
        visible={adding}
        title={t('mobile.cust2.assign_add')}
        options={options}
        onSelect={(customerId) => {
          setAdding(false);
          if (customerId) assign(customerId);
        }}
        onClose={() => setAdding(false)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 60, paddingLeft: 14, paddingRight: 6, paddingVertical: 8 },
  remove: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
});
