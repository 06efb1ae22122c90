import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { isRefusal } from '@/core/api';
import { fetchActivePlaces } from '@/core/company/places';
import { ToldError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { alert } from '@/platform/alert';
import { DocDateField } from '@/ui/docDate';
import { ErrorLine } from '@/ui/errorLine';
import { Field, FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { MineAgain } from '@/ui/mineAgain';
import { numberOf } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { PlaceField } from '@/ui/placeField';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAskBack } from '@/ui/useAskBack';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { errText } from '@/workspaces/catalog/errors';
import { LinePicker, NO_SCANS, type PickedProduct } from '../linePicker';
import { isUnreadable, withPicked } from '../pickedLines';
import { fetchInStockAt } from '../stock';
import { fetchStockTransfer } from '../transfers';
import { EMPTY, isSamePlace, isSavable, lineOf, type Sent, sendChanged, sendNew, toFields } from './form';
import { type SourceStock, TransferLines } from './lines';

const ONCE = { focus: false };
const whyNot = errText('tr');

const NOTHING: SourceStock = new Map();
/** Of up to 50,000 rows only what the form asks for. */
const stockAt = async (place: string): Promise<SourceStock> => {
  const rows = await fetchInStockAt(place, (page) =>
    page.map((row) => [row.product_id, numberOf(row.qty_on_hand)] as const),
  );
  return new Map(rows);
};

/** New transfers, a product each, or the draft with this id. */
export function TransferForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/inventory/transfers');
  const may = useAuthStore((session) => hasPerm(session.claims, 'stock.adjust'));
  const record = useForm(id ? () => fetchStockTransfer(id) : null, toFields, EMPTY, {
    errorText: whyNot,
    terms: (there) => [there.status, toFields(there)],
  });
  const { data: doc, form: fields, set, refuse } = record;
  const { date, from, to, note, lines } = fields;
  useAskBack(() => !doc && lines.length > 0);

  const places = useFresh(fetchActivePlaces, ONCE);
  const source = useFresh(from ? () => stockAt(from) : null, { ...ONCE, question: from ?? '' });
  const lookAgain = source.reload;
  const stock = source.data ?? (source.error ? NOTHING : null); // a place that was never looked up counts as empty
  const [scans, setScans] = useState(NO_SCANS); // what they bring belongs to the transfer
  if (record.missing) return <PageState error={record.error} onRetry={async () => record.reload()} />;
  if (doc && doc.status !== 'draft') {
    const why = new Set([record.refusal, t('mobile.inv2.tr.not_editable')]);
    return <PageState error={[...why].filter(Boolean).join('\n')} />;
  }

  const changeFrom = (place: string | null) =>
    set(doc || place === from ? { from: place } : { from: place, lines: [] });
  /** Why a product can't be put on the transfer. */
  const refusalOf = ({ id: picked, name_az: name }: PickedProduct) => {
    if (!from) return t('mobile.inv2.tr.pick_from_first');
    if (doc) return null;
    if (stock && !stock.has(picked)) {
      lookAgain(); // it may have come meanwhile, or the place could not be looked up
      return t('mobile.inv2.tr.no_stock_item', { name });
    }
    const bad = lines.some((one) => one.product_id === picked && isUnreadable(one));
    return bad ? `${name}: ${t('mobile.crm2.bad_number')}` : null;
  };
  const addLine = (product: PickedProduct) => {
    const why = refusalOf(product);
    refuse(why);
    if (why) return false;
    set((now) => ({ lines: doc ? [lineOf(product)] : withPicked(now.lines, lineOf(product)) })); // a scan answers late
    return true;
  };

  const problemOf = ({ saved, confirmed, failed }: Sent): string | null => {
    if (!failed) return null;
    const { line, error: e } = failed;
    const lost = saved.includes(line.product_id) && !isRefusal(e);
    const why = lost ? t('mobile.inv2.tr.confirm_lost') : whyNot(e, 'confirm');
    const done = saved.length > 0 && t('mobile.inv2.tr.partly_saved', { count: saved.length, confirmed });
    return joined(`${line.name}: ${why}`, done);
  };
  const save = (confirms: boolean) => {
    if (doc) return record.act('save', () => sendChanged(doc.id, fields, confirms), close);
    const sendAll = async () => {
      const sent = await sendNew(fields, confirms);
      set({ lines: lines.filter((line) => !sent.saved.includes(line.product_id)) }); // never sent a second time
      const problem = problemOf(sent);
      if (!problem) return sent.saved.length;
      lookAgain();
      throw new ToldError(problem);
    };
    return record.act('save', sendAll, (count) => {
      const done = confirms ? t('mobile.inv2.tr.confirmed_n', { count }) : t('mobile.inv2.tr.saved_n', { count });
      alert(t('mobile.inv2.tr.saved_title'), done, [{ text: t('common.close'), onPress: close }]);
    });
  };

  const own = doc
    ? [
        { id: doc.from_location_id, name: doc.from_location_name ?? '—' },
        { id: doc.to_location_id, name: doc.to_location_name ?? '—' },
      ]
    : [];
  const offered = places.data ?? [];
  const place = {
    captioned: true,
    required: true,
    placeholder: t('mobile.inv2.tr.pick_location'),
    places: [...offered, ...own.filter(({ id }) => !offered.some((one) => one.id === id))],
  };
  const savable = may && scans.missed === 0 && isSavable(fields);
  const problem = record.refusal ?? (may ? null : t('mobile.inv2.no_permission'));
  const foot = (
    <>
      <MineAgain inset record={record} />
      {problem && (
        <View style={s.message}>
          <ErrorLine text={problem} />
        </View>
      )}
      <FooterButton
        label={t(doc ? 'common.save' : 'mobile.inv2.tr.save_drafts')}
        onPress={() => save(false)}
        disabled={!savable}
        busy={record.busy !== null || scans.waiting > 0}
        secondaryLabel={t('mobile.inv2.tr.save_confirm')}
        onSecondary={savable ? () => save(true) : undefined}
      />
    </>
  );
  return (
    <PageScroll foot={foot}>
      <Sending value={record.sending}>
        <FormSection icon="truck-outline" title={t('mobile.inv2.tr.route')}>
          <DocDateField
            doc="stock_transfer"
            label={t('mobile.inv2.tr.date')}
            value={date}
            onChange={(day) => set({ date: day })}
            disabled={!may}
          />
          {places.error && !places.data && (
            <PageState inline error={places.error} onRetry={async () => places.reload()} />
          )}
          <PlaceField {...place} title={t('mobile.inv2.tr.from')} value={from} onChange={changeFrom} />
          <PlaceField {...place} title={t('mobile.inv2.tr.to')} value={to} onChange={(id) => set({ to: id })} />
          {isSamePlace(fields) && <ErrorLine text={t('mobile.inv2.tr.same_location')} />}
          <Field label={t('mobile.inv2.tr.note')} value={note} onChangeText={(text) => set({ note: text })} />
        </FormSection>
        <FormSection
          icon="format-list-bulleted"
          title={t(doc ? 'mobile.inv2.tr.item' : 'mobile.inv2.tr.items')}
          subtitle={doc ? undefined : t('mobile.inv2.tr.items_sub')}
        >
          {from ? (
            <LinePicker onPick={addLine} onScans={setScans} disabled={record.busy !== null} />
          ) : (
            <Text style={kit.muted}>{t('mobile.inv2.tr.pick_from_first')}</Text>
          )}
          {!doc && stock?.size === 0 && <Text style={s.warning}>{t('mobile.inv2.tr.no_stock_at_source')}</Text>}
          <TransferLines lines={lines} onLines={(next) => set({ lines: next })} stock={stock} removable={!doc} />
        </FormSection>
      </Sending>
    </PageScroll>
  );
}

const s = StyleSheet.create({
  message: { paddingHorizontal: 16, paddingVertical: 8 },
  warning: { ...kit.muted, color: colors.warning },
});
