import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fetchCategories } from '@/core/catalog';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ChoiceChips } from '@/ui/form';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { DecimalField } from '@/ui/numberField';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useRecord, useRowAction } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { deliveryErr } from '../errors';
import { ProductPick } from '../form/goods';
import { deleteMarkupRule, fetchMarkupRules, type MarkupRule, saveMarkupRule, typedNumber } from '../settings';
import { useDeliveryText } from '../text';

const SCOPES = ['category', 'product'] as const;
type Target = { id: string; name: string };

/** Markups of their own for categories and products. */
export function MarkupRulesTab() {
  const { t } = useTranslation();
  const { dl, m } = useDeliveryText();
  const rules = useRecord(fetchMarkupRules, { focus: false, errorText: deliveryErr });
  const { data, error, refreshing, reload, refuse } = rules;
  const categories = useFresh(fetchCategories, { focus: false }).data ?? [];
  const [scope, setScope] = useState<(typeof SCOPES)[number]>('category');
  const [target, setTarget] = useState<Target | null>(null);
  const [markup, setMarkup] = useState('');
  const [rounding, setRounding] = useState('');
  if (!data) return <PageState error={error} onRetry={() => reload()} />;

  const add = () => {
    if (!target || !markup.trim()) return;
    const [pct, step] = [markup, rounding].map(typedNumber);
    const wrong = [
      { name: 'markup_pct', value: pct },
      { name: 'rounding', value: step },
    ].find(({ value }) => !(value >= 0 && value <= 1000));
    if (wrong) return refuse(m('err_range', { field: dl(wrong.name), lo: 0, hi: 1000 }));
    const rule = {
      scope,
      product_id: scope === 'product' ? target.id : null,
      category_id: scope === 'category' ? target.id : null,
      markup_pct: String(pct),
      rounding: rounding.trim() ? String(step) : null,
    };
    return rules.act(
      'add',
      () => saveMarkupRule(rule),
      () => {
        setMarkup('');
        setTarget(null);
      },
    );
  };
  const head = (
    <>
      <Panel title={dl('add_rule')}>
        <Sending value={rules.sending}>
          <Text style={kit.muted}>{dl('scope')}</Text>
          <ChoiceChips
            options={SCOPES}
            labelOf={(one) => dl(`scope_${one}`)}
            selected={scope}
            onSelect={(next) => {
              setScope(next);
              setTarget(null);
            }}
          />
          {scope === 'category' && (
            <SelectField
              title={dl('scope_category')}
              icon="shape-outline"
              placeholder="—"
              options={categories.map(({ id, name }) => ({ id, label: name }))}
              selectedId={target?.id}
              onSelect={(id) => setTarget(id ? { id, name: '' } : null)}
            />
          )}
          {scope === 'product' && target && (
            <View style={kit.row}>
              <Text style={[kit.text, kit.fill]}>
                {`${dl('scope_product')}: `}
                <Text style={kit.strong}>{target.name}</Text>
              </Text>
              <Tap name={t('common.delete')} onPress={() => setTarget(null)}>
                <Icon name="close" size={22} color={colors.textMuted} />
              </Tap>
            </View>
          )}
          {scope === 'product' && !target && <ProductPick onPick={(id, name) => setTarget({ id, name })} />}
          <DecimalField label={dl('markup_pct')} value={markup} onChange={setMarkup} />
          <DecimalField
            label={dl('rounding')}
            value={rounding}
            onChange={setRounding}
            placeholder={data.price_rounding}
          />
        </Sending>
        {rules.refusal && <Notice tone="red" text={rules.refusal} />}
        <Button
          icon="plus"
          label={dl('add_rule')}
          busy={rules.busy !== null}
          disabled={!target || !markup.trim()}
          onPress={add}
        />
      </Panel>
      <Text style={kit.muted}>{m('rule_default', { pct: data.default_markup_pct, r: data.price_rounding })}</Text>
    </>
  );
  return (
    <KeyboardRoom style={kit.page}>
      <ListFrame
        items={data.rules}
        keyOf={(rule) => rule.id}
        row={(rule) => <Rule rule={rule} rounding={data.price_rounding} reload={reload} />}
        head={head}
        foot={<Text style={kit.muted}>{dl('markup_hint')}</Text>}
        error={error}
        errorAbove
        empty={m('no_rules')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
      />
    </KeyboardRoom>
  );
}

function Rule({ rule, rounding, reload }: { rule: MarkupRule; rounding: string; reload: () => unknown }) {
  const { t } = useTranslation();
  const { dl, m } = useDeliveryText();
  const name = rule.target_name ?? '';
  const { busy, act } = useRowAction(reload, { title: name, errorText: deliveryErr, row: rule });
  const remove = async () => {
    const sure = await ask({ title: m('rule_delete_title'), message: name, yes: t('common.delete'), danger: true });
    if (sure) await act('delete', () => deleteMarkupRule(rule.id));
  };
  return (
    <Panel
      title={name || '—'}
      right={
        <Tap name={`${name}: ${t('common.delete')}`} onPress={remove} disabled={busy !== null}>
          <Icon name="trash-can-outline" size={22} color={colors.danger} />
        </Tap>
      }
    >
      <Text style={kit.text}>
        {`${dl(`scope_${rule.scope}`)} · +${rule.markup_pct}% · ${dl('rounding')} ${rule.rounding ?? rounding}`}
      </Text>
    </Panel>
  );
}
