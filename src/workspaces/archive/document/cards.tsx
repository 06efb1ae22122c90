import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fmtDateTime, joined, money, serverQty, unbroken, useStatusLabel } from '@/ui/format';
import { Group } from '@/ui/groupedList';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { IconTile, Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { type ArchiveVersion, archiveIcon, type FullDocument } from '../archive';
import { ArchiveRow, archStyles, statusLabel, typeLabel } from '../kit';
import { nonzero, showsCost } from './line';

type Props = { doc: FullDocument };

const nameOf = ({ doc_type, doc_no }: { doc_type: string; doc_no?: string | null }) =>
  `${typeLabel(doc_type)} ${doc_no ?? ''}`.trim();

export function HeadCard({ doc }: Props) {
  const { t } = useTranslation();
  const { icon, tone } = archiveIcon(doc.doc_type);
  return (
    <Panel>
      <View style={kit.row}>
        <IconTile icon={icon} tint={tone} size={52} />
        <View style={kit.fill}>
          <Text style={kit.heading} accessibilityRole="header">
            {nameOf(doc)}
          </Text>
          <Text style={kit.muted}>{fmtDateTime(doc.doc_date)}</Text>
        </View>
      </View>
      <View style={kit.wrap}>
        <Pill tone="grey" label={t('archive.badge')} />
        <Pill tone={doc.status === 'posted' ? 'green' : 'orange'} label={statusLabel(doc.status)} />
        {doc.is_paid != null && (
          <Pill
            tone={doc.is_paid ? 'green' : 'red'}
            label={`${t('archive.col.paid')}: ${t(doc.is_paid ? 'mobile.arch3.paid_yes' : 'mobile.arch3.paid_no')}`}
          />
        )}
      </View>
      <Text style={kit.muted}>{t('archive.read_only_note')}</Text>
      {doc.links?.map((link, i) => (
        <Text key={i} style={kit.muted}>
          {(link.direction === 'to' ? [link, doc] : [doc, link]).map(nameOf).join(' → ')}
        </Text>
      ))}
      {doc.doc_type === 'sales_order' && <Text style={archStyles.warn}>{t('mobile.arch3.order_no_debt')}</Text>}
    </Panel>
  );
}

export function DetailsCard({ doc }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const statusText = useStatusLabel();
  const { supplier_id, customer_id, location_name, to_location_name } = doc;
  const openParty = supplier_id
    ? () =>
        router.navigate({
          pathname: '/archive/supplier/[id]',
          params: { id: supplier_id, name: doc.counterparty_name ?? '' },
        })
    : customer_id
      ? () => router.navigate({ pathname: '/archive', params: { customer_id } })
      : undefined;
  const details: [label: string, value: string | null | undefined][] = [
    [t('mobile.arch3.field.phone'), doc.counterparty_phone],
    [t('archive.col.location'), to_location_name ? `${location_name || '—'} → ${to_location_name}` : location_name],
    [t('archive.field.user'), doc.user_name],
    [t('archive.field.payment_method'), statusText(doc.payment_method)],
    [t('mobile.arch3.field.cash_account'), doc.cash_account],
    [t('mobile.arch3.field.expense_category'), doc.expense_category],
    [t('mobile.arch3.field.currency'), doc.currency],
    [t('mobile.arch3.field.source'), doc.source],
    [t('mobile.arch3.field.external_ref'), doc.external_ref],
    [t('archive.field.note'), doc.note],
  ];
  if (!doc.counterparty_name && details.every(([, value]) => !value)) return null;
  return (
    <Panel gap={2}>
      {doc.counterparty_name && (
        <Pair
          label={t('archive.col.counterparty')}
          value={doc.counterparty_name}
          color={openParty && colors.primary}
          onPress={openParty}
        />
      )}
      {details.map(([label, value]) => (
        <Pair key={label} label={label} value={value} none="hide" />
      ))}
    </Panel>
  );
}

export function TotalsCard({ doc }: Props) {
  const { t } = useTranslation();
  const withCost = showsCost(doc);
  return (
    <Panel gap={2}>
      {nonzero(doc.discount) && <Pair label={t('archive.field.discount')} value={money(doc.discount)} />}
      {nonzero(doc.vat_total) && <Pair label={t('archive.field.vat')} value={money(doc.vat_total)} />}
      <Pair bold="both" label={t('archive.col.total')} value={money(doc.total)} />
      {doc.paid != null && doc.is_paid == null && <Pair label={t('archive.col.paid')} value={money(doc.paid)} />}
      {nonzero(doc.debt) && <Pair label={t('archive.col.debt')} value={money(doc.debt)} />}
      {withCost && <Pair label={t('mobile.arch3.field.cost')} value={money(doc.cost_total)} />}
      {withCost && <Pair label={t('mobile.arch3.field.profit')} value={money(doc.profit)} />}
    </Panel>
  );
}

export function LinkedDocuments({ doc: { linked, linked_ref } }: Props) {
  const { t } = useTranslation();
  if (linked.length === 0 && !linked_ref) return null;
  return (
    <>
      <SectionLabel>{t('archive.linked')}</SectionLabel>
      {linked.length > 0 ? (
        <Group>
          {linked.map((one, i) => (
            <ArchiveRow key={one.id} doc={one} first={i === 0} />
          ))}
        </Group>
      ) : (
        <Text style={kit.muted}>{t('mobile.arch3.linked_missing', { ref: linked_ref })}</Text>
      )}
    </>
  );
}

export function Versions({ versions }: { versions: ArchiveVersion[] }) {
  const { t } = useTranslation();
  if (versions.length === 0) return null;
  return (
    <>
      <SectionLabel>{t('mobile.arch3.versions')}</SectionLabel>
      {versions.map((one) => (
        <Panel key={one.version_no} gap={4}>
          <Text style={kit.strong}>
            {t('mobile.arch3.version_line', {
              at: fmtDateTime(one.changed_at),
              by: one.changed_by_name || '-',
              fields: one.changed_fields.join(', '),
            })}
          </Text>
          <Text style={kit.muted}>
            {unbroken(
              joined(
                `${t('mobile.arch3.old_total')}: ${money(one.old_total)}`,
                `${t('mobile.arch3.new_total')}: ${money(one.new_total)}`,
                one.old_status !== one.new_status
                  ? [one.old_status, one.new_status].map((code) => statusLabel(code ?? '-')).join(' → ')
                  : null,
              ),
            )}
          </Text>
          {one.changed_fields.includes('lines') && one.old_lines && one.old_lines.length > 0 && (
            <Text style={kit.muted}>
              {`${t('mobile.arch3.old_lines')}: ${one.old_lines
                .map((line) => `${line.name || '-'} × ${serverQty(line.quantity)} @ ${money(line.price)}`)
                .join('; ')}`}
            </Text>
          )}
        </Panel>
      ))}
    </>
  );
}

export function ExtraFields({ fields }: { fields: Record<string, unknown> }) {
  const { t } = useTranslation();
  const entries = Object.entries(fields);
  if (entries.length === 0) return null;
  return (
    <>
      <SectionLabel>{t('mobile.arch3.extra')}</SectionLabel>
      <Panel gap={2}>
        {entries.map(([name, value]) => (
          <Pair
            key={name}
            label={name}
            value={value !== null && typeof value === 'object' ? JSON.stringify(value) : String(value ?? '—')}
          />
        ))}
      </Panel>
    </>
  );
}
