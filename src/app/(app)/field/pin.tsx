import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { addressOf, mapsAvailable, toLatLng } from '@/core/position';
import { within } from '@/core/timeLimit';
import type { LatLng } from '@/platform/position';
import { tell } from '@/ui/dialog';
import { ownText } from '@/ui/errors';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PinMap } from '@/ui/pinMap';
import { kit } from '@/ui/styles';
import { useAnswer } from '@/ui/useAnswer';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { fetchFieldSummary, saveCustomerLocation } from '@/workspaces/customers/summary';

const LONGEST_READ = 10_000;
const LONGEST_ADDRESS = 5000;

/** Where a customer's door is. */
export default function CustomerPin() {
  const { customer } = useParams<{ customer?: string }>();
  return <Form key={customer} customer={customer} />;
}

function Form({ customer }: { customer?: string }) {
  const { t } = useTranslation();
  const close = useClose('/field/map');
  const record = useRecord(null, { errorText: ownText });
  const [moved, setMoved] = useState<LatLng | null>(null);
  const read = async () => (await within(LONGEST_READ, fetchFieldSummary(customer as string)))?.customer;
  const stored = useAnswer(read, customer || null, { wait: 0 });
  const pin = moved ?? toLatLng(stored.data?.latitude, stored.data?.longitude);

  const move = (to: LatLng) => {
    setMoved(to);
    record.refuse(null);
  };
  const save = () => {
    if (!customer) return;
    if (!pin) return record.refuse(t('mobile.field.no_pin'));
    const saveThere = async () => {
      const address = await within(LONGEST_ADDRESS, addressOf(pin));
      await saveCustomerLocation(customer, pin.latitude, pin.longitude, address, 'manual');
    };
    return record.act('save', saveThere, () => {
      tell(t('mobile.field.location_saved'));
      close();
    });
  };
  return (
    <FormScreen saveLabel={t('mobile.field.save_pin')} onSave={save} record={record}>
      <FormSection
        icon="map-marker-outline"
        title={t('mobile.field.pin_title')}
        subtitle={mapsAvailable ? t('mobile.field.pin_hint') : undefined}
      >
        {customer && !stored.busy ? (
          <PinMap value={pin} onChange={move} height={420} />
        ) : (
          <Text style={kit.muted}>…</Text>
        )}
      </FormSection>
    </FormScreen>
  );
}
