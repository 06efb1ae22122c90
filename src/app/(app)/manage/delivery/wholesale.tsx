import { useRef, useState } from 'react';
import { type FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type PickedFile, pickFile } from '@/core/files';
import { changedFields } from '@/core/sameFields';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ask } from '@/ui/dialog';
import { Figure, Figures } from '@/ui/figure';
import { ToggleRow } from '@/ui/form';
import { fmtDateTime } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useAskBack } from '@/ui/useAskBack';
import { useRecord } from '@/ui/useRecord';
import { deliveryErr } from '@/workspaces/delivery/errors';
import { useDeliveryText } from '@/workspaces/delivery/text';
import {
  applyUpload,
  fetchWholesaleSuppliers,
  type ImportProfile,
  linkUploadRow,
  previewFile,
  saveImportProfile,
  USUAL_PROFILE,
  type WholesalePreview,
  type WholesaleRow,
} from '@/workspaces/delivery/wholesale';
import { alike, Columns, ready } from '@/workspaces/delivery/wholesale/columns';
import { RowCard } from '@/workspaces/delivery/wholesale/rowCard';

const FILTERS = ['all', 'unmatched', 'changed'] as const;
type Filter = (typeof FILTERS)[number];
const KEEPS: Record<Filter, (row: WholesaleRow) => boolean> = {
  all: () => true,
  unmatched: (row) => !row.product_id,
  changed: (row) => row.price_changed || row.sale_price_changes,
};
const NAME: Record<Filter, string> = { all: 'filter_all', unmatched: 'unmatched', changed: 'price_changes' };

type Checked = { file: PickedFile; preview: WholesalePreview };

export default function WholesaleUploadScreen() {
  const { dl, m } = useDeliveryText();
  const [chosen, setChosen] = useState<string | null>(null);
  const record = useRecord(fetchWholesaleSuppliers, {
    focus: false,
    errorText: deliveryErr,
    terms: (all, action) => {
      const now = all.find(({ id }) => id === chosen);
      if (action === 'profile') return now?.profile ?? null;
      return action === 'apply' ? now?.last_applied_at : undefined; // a list is compared with the one taken over last
    },
  });
  const { data, error, refreshing, reload, busy } = record;
  const [typed, setTyped] = useState<Partial<ImportProfile>>({}); // over the columns as saved
  const [file, setFile] = useState<PickedFile | null>(null);
  const [checked, setChecked] = useState<Checked | null>(null);
  const [skipped, setSkipped] = useState<ReadonlySet<string>>(new Set());
  const [updates, setUpdates] = useState(true);
  const [linking, setLinking] = useState<string | null>(null);
  const [filter, setFilter] = useState<Filter>('all');
  const [done, setDone] = useState<string | null>(null);
  const checking = useAction((e) => deliveryErr(e));
  const list = useRef<FlatList>(null);
  const led = useRef('');
  const { bottom } = useSafeAreaInsets();

  const supplier = data?.find((one) => one.id === chosen);
  const stored = supplier?.profile ?? USUAL_PROFILE;
  const columns = { ...stored, ...typed };
  const off = busy !== null || checking.busy !== null;
  const problem = record.refusal ?? checking.error;
  const preview = checked?.preview ?? null;
  const current = checked !== null && checked.file === file; // what is shown is of the file named above
  useAskBack(() => preview !== null && skipped.size > 0);

  /** What was told is about something else by now. */
  const forget = () => {
    setDone(null);
    record.refuse(null);
    checking.setError(null);
  };
  const choose = (id: string | null) => {
    if (id === chosen) return;
    setChosen(id);
    setTyped({});
    setFile(null);
    setChecked(null);
    forget();
  };
  const pick = async () => {
    const picked = await pickFile();
    if (!picked) return;
    setFile(picked);
    forget();
  };
  const saveColumns = () => {
    if (!supplier || !data) return;
    const profile = ready(columns);
    const show = () => {
      record.setData(data.map((one) => (one === supplier ? { ...one, profile } : one)));
      setTyped({});
      setChecked(null); // the file was read by the old columns
      setDone(dl('saved'));
    };
    forget();
    return record.act('profile', () => saveImportProfile(supplier.id, profile), show);
  };
  const check = () => {
    forget();
    return checking.run('preview', async () => {
      if (!supplier || !file) return;
      setChecked({ file, preview: await previewFile(supplier.id, file) });
      setSkipped(new Set());
      setFilter('all');
      setLinking(null);
    });
  };
  const link = (code: string, product: string) => {
    if (!checked) return;
    const { upload_id, previous_upload_at } = checked.preview;
    forget();
    return record.act(
      'link',
      () => linkUploadRow(upload_id, code, product),
      (answer) => {
        setChecked({ ...checked, preview: { ...answer, previous_upload_at } });
        setLinking(null);
      },
    );
  };
  const apply = async () => {
    if (!preview || !supplier) return;
    const sure = await ask({
      title: dl('apply_upload'),
      message: `${dl('matched')}: ${preview.matched} · ${dl('missing')}: ${preview.missing}`,
      yes: dl('confirm'),
    });
    if (!sure) return;
    const list = {
      supplier: supplier.id,
      upload: preview.upload_id,
      update_sale_price: updates,
      skip_sale_price_product_ids: [...skipped],
    };
    forget();
    await record.act(
      'apply',
      () => applyUpload(list),
      (answer) => {
        setDone(dl('applied_msg', { ...answer }));
        setChecked(null);
        setFile(null);
      },
    );
  };
  const toggle = (product?: string | null) => {
    if (!product) return;
    const next = new Set(skipped);
    if (!next.delete(product)) next.add(product);
    setSkipped(next);
  };

  const head = (
    <>
      <SelectField
        title={dl('wholesaler')}
        captioned
        icon="truck-outline"
        placeholder="—"
        options={(data ?? []).map(({ id, name }) => ({ id, label: name }))}
        selectedId={chosen ?? undefined}
        onSelect={choose}
        disabled={off}
      />
      {data?.length === 0 && <Text style={kit.muted}>{m('no_wholesalers')}</Text>}
      {supplier && (
        <>
          <Text style={kit.muted}>{`${dl('last_upload')}: ${fmtDateTime(supplier.last_applied_at) || '—'}`}</Text>
          <Columns
            columns={columns}
            onChange={(now) => setTyped(changedFields(stored, now))}
            busy={busy === 'profile'}
            off={off}
            onSave={saveColumns}
          />
        </>
      )}
      {supplier?.profile && (
        <Panel title={m('file_title')}>
          {file && (
            <View style={kit.row}>
              <Icon name="file-excel-outline" size={22} color={colors.textMuted} />
              <Text style={[kit.text, kit.fill]} numberOfLines={1}>
                {file.name}
              </Text>
            </View>
          )}
          <Button look="soft" icon="paperclip" label={m(file ? 'file_change' : 'file_pick')} onPress={pick} />
          <Button
            icon="file-search-outline"
            label={dl('check_file')}
            busy={checking.busy !== null}
            disabled={!file || !alike(ready(columns), supplier.profile)}
            onPress={check}
          />
        </Panel>
      )}
      {preview && (
        <View
          key={preview.upload_id}
          style={s.preview}
          onLayout={(e) => lead(preview.upload_id, e.nativeEvent.layout.y)}
        >
          {preview.previous_upload_at && (
            <Text style={kit.muted}>{`${dl('last_upload')}: ${fmtDateTime(preview.previous_upload_at)}`}</Text>
          )}
          <Figures across={3}>
            <Figure label={dl('rows')} value={String(preview.total_rows)} />
            <Figure label={dl('matched')} value={String(preview.matched)} />
            <Figure label={dl('unmatched')} value={String(preview.unmatched)} />
            <Figure label={dl('missing')} value={String(preview.missing)} />
            <Figure label={dl('price_changes')} value={String(preview.price_changes)} />
          </Figures>
          <ToggleRow title={dl('update_sale_price')} value={updates} onChange={setUpdates} disabled={off} />
          <ChipSet
            options={FILTERS}
            value={filter}
            onChange={setFilter}
            labelOf={(one) => (one === 'all' ? m(NAME.all) : dl(NAME[one]))}
            look="pill"
            scroll
            tabs
          />
        </View>
      )}
    </>
  );
  /** A new preview comes into view: it stands below the columns and the file. */
  const lead = (upload: string, y: number) => {
    if (led.current === upload) return;
    led.current = upload;
    list.current?.scrollToOffset({ offset: y });
  };
  const missing = preview?.missing_in_list ?? [];
  return (
    <KeyboardRoom sink={preview ? Math.max(bottom - 10, 0) : 0} style={kit.page}>
      <ListFrame
        ref={list}
        items={preview ? preview.rows.filter(KEEPS[filter]) : data && []}
        keyOf={(row) => String(row.row_no)}
        row={(row) => (
          <RowCard
            row={row}
            updates={updates}
            skipped={!!row.product_id && skipped.has(row.product_id)}
            onToggle={() => toggle(row.product_id)}
            linking={linking === row.code}
            onLinkStart={() => setLinking(row.code)}
            onLinkCancel={() => setLinking(null)}
            onPick={(product) => link(row.code, product)}
            busy={off}
          />
        )}
        head={head}
        foot={
          missing.length > 0 && (
            <>
              <SectionLabel>{dl('missing_title')}</SectionLabel>
              <Panel>
                <Text style={kit.text}>
                  {missing.map((one) => `${one.name || '—'} · ${Number(one.old_qty) || 0} → 0`).join('\n')}
                </Text>
              </Panel>
            </>
          )
        }
        error={error}
        errorAbove
        empty={preview ? m('filter_empty') : <View />}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
      />
      {(done || problem) && (
        <View style={[s.told, !preview && { paddingBottom: Math.max(bottom, 8) }]}>
          <Notice tone={problem ? 'red' : 'green'} text={problem ?? done ?? ''} />
        </View>
      )}
      {preview && (
        <FooterButton
          icon="check-all"
          label={dl('apply_upload')}
          busy={busy === 'apply'}
          disabled={!current || !supplier}
          onPress={apply}
        />
      )}
    </KeyboardRoom>
  );
}

const s = StyleSheet.create({ preview: { gap: 10 }, told: { paddingHorizontal: 16, paddingVertical: 8 } });
