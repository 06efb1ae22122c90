import { useState } from 'react';
import { Text, View } from 'react-native';
import { type PickedFile, pickFile } from '@/core/files';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ask } from '@/ui/dialog';
import { Figure, Figures } from '@/ui/figure';
import { Across, Field, ToggleRow } from '@/ui/form';
import { fmtDateTime } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { keepDigits } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { RowCard } from '@/workspaces/delivery/prices/rowCard';
import { deliveryError, useDeliveryText } from '@/workspaces/delivery/text';
import {
  applyUpload,
  fetchWholesaleSuppliers,
  type ImportProfile,
  linkUploadRow,
  PROFILE_FIELDS,
  previewFile,
  saveImportProfile,
  USUAL_PROFILE,
  type WholesalePreview,
  type WholesaleRow,
} from '@/workspaces/delivery/wholesale';

const FILTERS = ['all', 'unmatched', 'changed'] as const;
type Filter = (typeof FILTERS)[number];
const KEEPS: Record<Filter, (row: WholesaleRow) => boolean> = {
  all: () => true,
  unmatched: (row) => !row.product_id,
  changed: (row) => row.price_changed || row.sale_price_changes,
};
const NAME: Record<Filter, string> = { all: 'filter_all', unmatched: 'unmatched', changed: 'price_changes' };

const ready = ({ header_row, ...columns }: ImportProfile): ImportProfile => ({
  header_row,
  code_col: columns.code_col?.trim() || null,
  name_col: columns.name_col?.trim() || null,
  price_col: columns.price_col?.trim() || null,
  stock_col: columns.stock_col?.trim() || null,
  barcode_col: columns.barcode_col?.trim() || null,
});
const alike = (a: ImportProfile, b: ImportProfile | null | undefined) =>
  !!b && PROFILE_FIELDS.every((name) => (a[name] || null) === (b[name] || null));

type Checked = { file: PickedFile; preview: WholesalePreview };

export default function WholesaleUploadScreen() {
  const { dl, m } = useDeliveryText();
  const { data, error, refreshing, reload } = useFresh(fetchWholesaleSuppliers, {
    focus: false,
    errorText: deliveryError,
  });
  const [chosen, setChosen] = useState<string | null>(null);
  const [typed, setTyped] = useState<ImportProfile | null>(null); // null: the columns as saved
  const [file, setFile] = useState<PickedFile | null>(null);
  const [checked, setChecked] = useState<Checked | null>(null);
  const [skipped, setSkipped] = useState<ReadonlySet<string>>(new Set());
  const [updates, setUpdates] = useState(true);
  const [linking, setLinking] = useState<string | null>(null);
  const [filter, setFilter] = useState<Filter>('all');
  const [done, setDone] = useState<string | null>(null);
  const action = useAction(deliveryError);

  const supplier = data?.find((one) => one.id === chosen);
  const columns = typed ?? supplier?.profile ?? USUAL_PROFILE;
  const profile = ready(columns);
  const off = action.busy !== null;
  const preview = checked?.preview ?? null;
  const current = checked !== null && checked.file === file; // what is shown is of the file named above

  const run = (name: string, work: () => Promise<void>) => {
    setDone(null);
    return action.run(name, work);
  };
  const choose = (id: string | null) => {
    if (id === chosen) return;
    setChosen(id);
    setTyped(null);
    setFile(null);
    setChecked(null);
    setDone(null);
    action.setError(null);
  };
  const pick = async () => {
    try {
      const picked = await pickFile();
      if (picked) setFile(picked);
    } catch (e) {
      action.setError(deliveryError(e));
    }
  };
  const saveColumns = () =>
    run('profile', async () => {
      if (!supplier) return;
      await saveImportProfile(supplier.id, profile);
      await reload();
      setTyped(null);
      setDone(dl('saved'));
    });
  const check = () =>
    run('preview', async () => {
      if (!supplier || !file) return;
      setChecked({ file, preview: await previewFile(supplier.id, file) });
      setSkipped(new Set());
      setFilter('all');
      setLinking(null);
    });
  const link = (code: string, product: string) =>
    run('link', async () => {
      if (!checked) return;
      const answer = await linkUploadRow(checked.preview.upload_id, code, product);
      const { previous_upload_at } = checked.preview;
      setChecked({ ...checked, preview: { ...answer, previous_upload_at } });
      setLinking(null);
    });
  const apply = async () => {
    if (!preview || !supplier) return;
    const sure = await ask({
      title: dl('apply_upload'),
      message: `${dl('matched')}: ${preview.matched} · ${dl('missing')}: ${preview.missing}`,
      yes: dl('confirm'),
    });
    if (!sure) return;
    await run('apply', async () => {
      const answer = await applyUpload({
        supplier,
        upload: preview.upload_id,
        update_sale_price: updates,
        skip_sale_price_product_ids: [...skipped],
      });
      setDone(dl('applied_msg', answer ?? {}));
      setChecked(null);
      setFile(null);
      await reload();
    });
  };
  const toggle = (product: string | null) => {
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
      {error && <Notice tone="red" text={error} />}
      {data?.length === 0 && <Text style={kit.muted}>{m('no_wholesalers')}</Text>}
      {supplier && (
        <>
          <Text style={kit.muted}>{`${dl('last_upload')}: ${fmtDateTime(supplier.last_applied_at) || '—'}`}</Text>
          <Columns
            columns={columns}
            onChange={setTyped}
            busy={action.busy === 'profile'}
            off={off}
            canSave={!!(profile.code_col && profile.price_col && profile.stock_col)}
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
            busy={action.busy === 'preview'}
            disabled={!file || !alike(profile, supplier.profile)}
            onPress={check}
          />
        </Panel>
      )}
      {done && <Notice tone="green" text={done} />}
      {action.error && <Notice tone="red" text={action.error} />}
      {preview && (
        <>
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
        </>
      )}
    </>
  );
  const foot = preview && (
    <>
      {preview.missing_in_list.length > 0 && (
        <>
          <SectionLabel>{dl('missing_title')}</SectionLabel>
          <Panel>
            {preview.missing_in_list.map((one) => (
              <Text key={one.product_id} style={kit.text}>
                {`${one.name || '—'} · ${Number(one.old_qty) || 0} → 0`}
              </Text>
            ))}
          </Panel>
        </>
      )}
      <Button
        icon="check-all"
        label={dl('apply_upload')}
        busy={action.busy === 'apply'}
        disabled={!current}
        onPress={apply}
      />
    </>
  );
  return (
    <ListFrame
      items={preview ? preview.rows.filter(KEEPS[filter]) : []}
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
      foot={foot}
      empty={preview ? m('filter_empty') : <View />}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

type ColumnsProps = {
  columns: ImportProfile;
  onChange: (columns: ImportProfile) => void;
  onSave: () => void;
  canSave: boolean;
  busy: boolean;
  off: boolean;
};

/** In which columns the supplier writes what. */
function Columns({ columns, onChange, onSave, canSave, busy, off }: ColumnsProps) {
  const { dl, m } = useDeliveryText();
  const typed = (name: (typeof PROFILE_FIELDS)[number], text: string): ImportProfile =>
    name === 'header_row'
      ? { ...columns, header_row: Number(keepDigits(text)) || 1 }
      : { ...columns, [name]: text.trim() ? text : null };
  const field = (name: (typeof PROFILE_FIELDS)[number]) => (
    <Field
      key={name}
      label={dl(`col_${name}`)}
      value={String(columns[name] ?? '')}
      onChangeText={(text) => onChange(typed(name, text))}
      keyboardType={name === 'header_row' ? 'number-pad' : 'default'}
      selectTextOnFocus={name === 'header_row'}
      autoCapitalize="characters"
      autoCorrect={false}
      maxLength={80}
      editable={!off}
    />
  );
  return (
    <Panel title={m('columns_title')}>
      {[0, 2, 4].map((from) => (
        <Across key={from}>{PROFILE_FIELDS.slice(from, from + 2).map(field)}</Across>
      ))}
      <Text style={kit.muted}>{dl('columns_hint')}</Text>
      <Button
        look="soft"
        icon="content-save-outline"
        label={dl('save_columns')}
        busy={busy}
        disabled={!canSave}
        onPress={onSave}
      />
    </Panel>
  );
}
