import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { azLower } from '@/ui/azOrder';
import { ChoiceChips, Field, FormSection, GoodsSearchBox } from '@/ui/form';
import { qty as qtyText, serverQty } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { sumQty } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useAskBack } from '@/ui/useAskBack';
import { useLeave } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useRecord } from '@/ui/useRecord';
import { xferErr } from '@/workspaces/field/kassa';
import { GoodsRow } from '@/workspaces/field/stockTransfer/goodsRow';
import { chosenOf, hasBadQty, type Quantities, shortOf } from '@/workspaces/field/stockTransfer/quantities';
import { createStockTransfer, fetchExpeditors, fetchStockSources } from '@/workspaces/field/stockTransfers';

const ONCE = { focus: false, errorText: xferErr };
const SEARCHED = 8;

/** Hands goods over to another agent. */
export default function NewStockTransferScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const people = useFresh(fetchExpeditors, ONCE);
  const sources = useRecord(fetchStockSources, { ...ONCE, stays: true });
  const { refuse } = sources;
  const [personId, setPersonId] = useState<string | null>(null);
  const [sourceId, setSourceId] = useState<string | null>(null);
  const [typed, setTyped] = useState<Quantities>({});
  const [query, setQuery] = useState('');
  const [note, setNote] = useState('');

  const person =
    people.data?.find(({ id }) => id === personId) ?? (people.data?.length === 1 ? people.data[0] : undefined);
  const source = sources.data?.find(({ id }) => id === sourceId) ?? sources.data?.[0];
  const items = source?.items ?? [];
  const lines = chosenOf(items, typed);
  useAskBack(() => lines.length > 0);
  const wanted = azLower(query.trim());
  const searched = items.length > SEARCHED;
  const shown =
    searched && wanted
      ? items.filter(({ name, code }) => azLower(name).includes(wanted) || azLower(code ?? '').includes(wanted))
      : items;

  const pickSource = (id: string) => {
    setSourceId(id);
    setTyped({});
  };
  const setQty = (id: string, text: string) => setTyped((all) => ({ ...all, [id]: text }));

  const send = () => {
    if (!person) return refuse(t('mobile.xfer.st_pick_person'));
    if (hasBadQty(items, typed)) return refuse(t('mobile.crm2.bad_number'));
    if (!source || lines.length === 0) return refuse(t('mobile.xfer.st_pick_goods'));
    const short = shortOf(lines);
    if (short) return refuse(t('mobile.xfer.st_over', { name: short.name, n: serverQty(short.qty) }));
    const body = {
      to_user_id: person.id,
      from_location_id: source.id,
      lines: lines.map(({ item, qty }) => ({ product_id: item.product_id, qty: String(qty) })),
      note: note.trim() || null,
    };
    return sources.act(
      'send',
      () => createStockTransfer({ body, to_name: person.name }),
      ({ id }) => leave(() => router.replace({ pathname: '/field/stock-transfers/[id]', params: { id } })),
    );
  };
  return (
    <FormScreen
      saveLabel={
        lines.length > 0
          ? t('mobile.xfer.st_send_n', { n: lines.length, q: qtyText(sumQty(lines.map(({ qty }) => qty))) })
          : t('mobile.xfer.st_send')
      }
      onSave={send}
      record={{ ...sources, missing: false }}
    >
      <FormSection title={t('mobile.xfer.st_to')}>
        {!people.data ? (
          <PageState inline error={people.error} onRetry={people.reload} />
        ) : people.data.length === 0 ? (
          <Text style={kit.muted}>{t('mobile.xfer.st_no_people')}</Text>
        ) : (
          <SelectField
            title={t('mobile.xfer.st_to')}
            icon="account-outline"
            placeholder={t('mobile.xfer.st_pick_person')}
            options={people.data.map(({ id, name, phone }) => ({ id, label: name, sub: phone }))}
            selectedId={person?.id}
            onSelect={setPersonId}
          />
        )}
      </FormSection>
      <FormSection
        title={t('mobile.xfer.st_goods')}
        subtitle={sources.data?.length === 1 ? t('mobile.xfer.st_goods_sub', { name: source?.name }) : undefined}
      >
        {!sources.data && <PageState inline error={sources.error} onRetry={sources.reload} />}
        {sources.data?.length === 0 && <Text style={kit.muted}>{t('mobile.xfer.st_no_anbar')}</Text>}
        {sources.data && sources.data.length > 1 && (
          <ChoiceChips
            options={sources.data.map(({ id }) => id)}
            selected={source?.id}
            onSelect={pickSource}
            labelOf={(id) => sources.data?.find((one) => one.id === id)?.name ?? id}
          />
        )}
        {source && items.length === 0 && <Text style={kit.muted}>{t('mobile.xfer.st_car_empty')}</Text>}
        {searched && <GoodsSearchBox inset placeholder={t('mobile.ui.search')} value={query} onChangeText={setQuery} />}
        {shown.map((item) => (
          <GoodsRow key={item.product_id} item={item} value={typed[item.product_id] ?? ''} onChange={setQty} />
        ))}
      </FormSection>
      <FormSection>
        <Field
          label={t('mobile.xfer.note')}
          placeholder={t('mobile.xfer.st_note_ph')}
          value={note}
          onChangeText={setNote}
        />
        <Text style={kit.muted}>{t('mobile.xfer.st_hint')}</Text>
      </FormSection>
    </FormScreen>
  );
}
