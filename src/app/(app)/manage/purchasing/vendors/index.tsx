import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { joined, useStatusLabel } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { statusTone } from '@/ui/theme';
import { fetchSuppliers } from '@/workspaces/purchasing/suppliers';

export default function VendorsList() {
  const { t } = useTranslation();
  const router = useRouter();
  const statusLabel = useStatusLabel();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'vendors.write'));
  return (
    <DataList
      load={fetchSuppliers}
      keyExtractor={(vendor) => vendor.id}
      add={writes ? { label: t('mobile.vendors_form.new_title'), to: '/manage/purchasing/vendors/new' } : null}
      searchText={(vendor) => joined(vendor.name, vendor.phone, vendor.contact_person, vendor.voen)}
      searchPlaceholder={t('mobile.mgmt.search_vendors')}
      emptyText={t('mobile.mgmt.empty_vendors')}
      renderItem={(vendor) => (
        <ListRow
          avatar={vendor.name}
          title={vendor.name}
          subtitle={joined(vendor.phone, vendor.contact_person) || vendor.payment_terms}
          badge={{ label: statusLabel(vendor.status), tone: statusTone(vendor.status) }}
          onPress={() => router.navigate({ pathname: '/manage/purchasing/vendors/[id]', params: { id: vendor.id } })}
        />
      )}
    />
  );
}
