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
import { fetchCandidates, finder } from '@/workspaces/customers/assignments';
import { assignCustomer, fetchAssignments, unassignCustomer } from '@/workspaces/customers/customers';
import type { CustomerAssignment } from '@/workspaces/customers/records';

export default function ExpeditorCustomers() {
  const { t } = useTranslation();
  const { id, name } = useParams<{ id: string; name?: string }>();
  const rows = useFresh(() => fetchAssignments(id), { question: id, focus: false });
  // There may be 50,000 of them: they come once the agent's own customers are on the screen.
  const candidates = useFresh(rows.data ? fetchCandidates : null, { focus: false });
  const [error, setError] = useState<string | null>(null);
  const [adding, setAdding] = useState(false);
  const [assigning, setAssigning] = useState(false);
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query);
  useHeader({
    title: name || t('mobile.cust2.expeditor'),
  });

  const openChoice = async () => {
    setError(null);
    try {
      if (!candidates.data) candidates.setData(await fetchCandidates());
      setAdding(true);
    } catch (e) {
      setError(errorText(e));
    }
  };
  const assign = async (customerId: string, reassign = false): Promise<void> => {
    setError(null);
    try {
      await assignCustomer(id, customerId, reassign);
      await rows.reload();
    } catch (e) {
      const taken = e instanceof ApiError && e.status === 409 && !reassign;
      if (!taken) return setError(anyError(e, 'save'));
      const sure = await ask({
        title: t('mobile.cust2.reassign_q'),
        message: e.message,
        yes: t('mobile.cust2.reassign_yes'),
        no: t('mobile.admin_lists.no'),
      });
      if (sure) return assign(customerId, true);
    }
  };
  const unassign = async ({ customer_id, customer_name }: CustomerAssignment) => {
    const sure = await ask({
      title: t('mobile.cust2.unassign_q', { name: customer_name ?? '' }),
      yes: t('mobile.cust2.unassign'),
      no: t('mobile.admin_lists.no'),
      danger: true,
    });
    if (!sure) return;
    setError(null);
    try {
      await unassignCustomer(customer_id);
      await rows.reload();
    } catch (e) {
      setError(anyError(e, 'delete'));
    }
  };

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
        row={(row) => (
          <View style={[kit.card, kit.row, styles.row]}>
            <View style={kit.fill}>
              <Text style={kit.title}>{row.customer_name || NONE}</Text>
              {row.customer_phone && <Text style={kit.muted}>{row.customer_phone}</Text>}
            </View>
            <Tap name={t('mobile.cust2.unassign')} onPress={() => unassign(row)} style={styles.remove}>
              <Icon name="account-remove-outline" size={24} color={colors.danger} />
            </Tap>
          </View>
        )}
        error={error ?? rows.error}
        errorAbove={rows.data !== null}
        empty={t('mobile.cust2.assign_empty')}
        refreshing={rows.refreshing}
        onRefresh={() => {
          setError(null);
          return rows.reload(true);
        }}
        head={
          <>
            <SearchBox inset placeholder={t('mobile.mgmt.search_customers')} value={query} onChangeText={setQuery} />
            <Button
              label={t('mobile.cust2.assign_add')}
              icon="account-plus-outline"
              busy={candidates.busy || assigning}
              onPress={openChoice}
            />
          </>
        }
      />
      <PickerSheet
        visible={adding}
        title={t('mobile.cust2.assign_add')}
        options={options}
        onSelect={async (customerId) => {
          setAdding(false);
          setAssigning(true);
          if (customerId) await assign(customerId);
          setAssigning(false);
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
