/*
 * Lets the user pick a template and a number of copies, then reads the products, builds one PDF
 * and hands it to the system to share. The templates are asked for only while the sheet is
 * visible. Product records are read at the press, so the labels carry the names and prices of that
 * moment. Loading and printing errors share one line above the button, the printing error first.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { fetchProductRecord, type ProductRecord } from '@/core/catalog';
import { shareNew } from '@/core/files';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { FieldLabel } from '@/ui/form';
import { uom } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { DigitField } from '@/ui/numberField';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { fetchLabelTemplates } from '../labelTemplates';
import { buildLabelsPdf, type LabelItem, type LabelTemplate } from './pdf';

const AT_ONCE = 8; // products read side by side

/**
 * Absent texts become empty, and the drawing then leaves out the barcode, unit or PLU. A price
 * that is absent or no number is printed as 0.00.
 */
const itemOf = (r: ProductRecord): LabelItem => ({
  name: r.name_az ?? '',
  barcode: (r.barcode as string) ?? '',
  price: Number(r.sale_price) || 0,
  unit: r.unit ? uom(r.unit as string) : '',
  plu: (r.plu_code as string) ?? '',
});

async function print(ids: readonly string[], copies: number, template: LabelTemplate) {
  const items: LabelItem[] = [];
  // Each group is awaited before the next one starts: 20 products are read as 8, 8 and 4.
  // `Promise.all` keeps the order of its input, so labels follow `ids`; a single failed read
  // rejects the whole print before anything is shared.
  for (let i = 0; i < ids.length; i += AT_ONCE) {
    items.push(...(await Promise.all(ids.slice(i, i + AT_ONCE).map(fetchProductRecord))).map(itemOf));
  }
  await new Promise((resolve) => setTimeout(resolve)); // the busy button shows before the file is built
  // Building is synchronous and holds up the interface until the bytes are ready.
  await shareNew('labels.pdf', buildLabelsPdf(items, copies, template), 'application/pdf');
}

type Props = { productIds: readonly string[]; onClose: () => void; visible?: boolean };

/** Prints labels of the given products: which template, how many of each. */
export function LabelPrintSheet({ productIds, onClose, visible = true }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { data, error: loadError } = useFresh(visible ? fetchLabelTemplates : null, { errorText });
  // Null until the user picks one, which leaves the default template in force.
  const [chosen, setChosen] = useState<string | null>(null);
  // Held as text so that the field can be empty while it is edited.
  const [copiesText, setCopies] = useState('1');
  // An `ApiError` brings its own message; other failures, such as one while building or sharing,
  // get the general one.
  const { busy, error, run } = useAction((e) =>
    e instanceof ApiError ? e.message : t('mobile.inv2.lbl.print_failed'),
  );

  // Without a choice, the default template is used, or the first if none is marked. A chosen one
  // that is gone after a reload gives undefined and disables the button, rather than printing on a
  // different template unnoticed.
  const template =
    data?.find((one) => (chosen ? one.id === chosen : one.isDefault)) ?? (chosen ? undefined : data?.[0]);
  const copies = Number(copiesText);
  // The same limits as in `buildLabelsPdf`, which would otherwise change the number silently. An
  // empty field counts as 0 and is refused.
  const valid = copies >= 1 && copies <= 100;
  return (
    <BottomSheet
      visible={visible}
      title={t('mobile.inv2.lbl.print_title')}
      sub={t('mobile.inv2.lbl.selected', { count: productIds.length })}
      onClose={onClose}
      foot={
        <>
          {(error ?? loadError) && <ErrorLine text={(error ?? loadError) as string} />}
          <Button
            size="l"
            label={t('mobile.inv2.lbl.print_pdf')}
            busy={busy !== null}
            disabled={!template || !valid || productIds.length === 0}
            onPress={() => template && run('print', () => print(productIds, copies, template)).then(() => {})}
          />
        </>
      }
    >
      {!data && !loadError ? (
        <PageState inline />
      ) : (
        <>
          <View style={{ gap: 6 }}>
            <FieldLabel>{t('mobile.inv2.lbl.template')}</FieldLabel>
            <SelectField
              title={t('mobile.inv2.lbl.template')}
              icon="label-outline"
              placeholder={t('mobile.inv2.lbl.pick_template')}
              options={(data ?? []).map((one) => ({ id: one.id, label: `${one.name} · ${one.pageW}×${one.pageH}` }))}
              selectedId={template?.id}
              onSelect={setChosen}
            />
          </View>
          <DigitField
            label={t('mobile.inv2.lbl.copies')}
            helper={t(valid ? 'mobile.inv2.lbl.copies_hint' : 'mobile.inv2.lbl.copies_bad')}
            value={copiesText}
            onChange={setCopies}
          />
          <Tap
            role="link"
            style={kit.row}
            onPress={() => {
              // The sheet is closed first, so that it does not stay open over the page of
              // templates.
              onClose();
              router.navigate('/manage/inventory/labels');
            }}
          >
            <Icon name="cog-outline" size={20} color={colors.primary} />
            <Text style={kit.link}>{t('mobile.inv2.lbl.manage')}</Text>
          </Tap>
        </>
      )}
    </BottomSheet>
  );
}
