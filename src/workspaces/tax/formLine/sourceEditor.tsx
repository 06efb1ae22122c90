import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, Text } from 'react-native';
import { SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ErrorLine } from '@/ui/errorLine';
import { Field, SearchBox } from '@/ui/form';
import { joined, NONE } from '@/ui/format';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { fonts } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import { useSearcher } from '@/ui/useSearcher';
import { Sending } from '@/ui/working';
import type { OfficialFormLines } from '../forms';
import { accountsOf, kindOf, SOURCE_KINDS, type SourceKind, sourceOf, toggled } from './source';

type Props = Pick<OfficialFormLines, 'catalogue' | 'accounts'> & {
  source: string | null;
  saving: boolean;
  error: string | null;
  onSave: (source: string) => Promise<unknown>;
  onCancel: () => void;
};

/** What a field of a declaration form shows: a figure of the system, the sum of accounts, or a formula. */
export function SourceEditor({ source, catalogue, accounts, saving, error, onSave, onCancel }: Props) {
  const { t } = useTranslation();
  const [kind, setKind] = useState<SourceKind>(kindOf(source));
  const [text, setText] = useState(source ?? '');
  const turn = (to: SourceKind) => {
    if (to !== kind) setText('');
    setKind(to);
  };
  return (
    <Sending value={saving}>
      <ChipSet
        options={SOURCE_KINDS}
        value={kind}
        onChange={turn}
        labelOf={(one) => t(`mobile.tax4.forms.kind.${one}`)}
      />
      {kind === 'none' && <Text style={kit.muted}>{t('mobile.tax4.forms.none_hint')}</Text>}
      {kind === 'figure' && (
        <SelectField
          title={t('mobile.tax4.forms.kind.figure')}
          options={catalogue.map(({ key, label }) => ({ id: key, label }))}
          selectedId={text || undefined}
          onSelect={(key) => setText(key ?? '')}
          placeholder={NONE}
        />
      )}
      {kind === 'accounts' && <Accounts accounts={accounts} text={text} onChange={setText} />}
      {kind === 'formula' && (
        <Field
          accessibilityLabel={t('mobile.tax4.forms.kind.formula')}
          value={text}
          onChangeText={setText}
          placeholder="=[200.1]+[200.2]"
          helper={t('mobile.tax4.forms.formula_hint')}
          autoCapitalize="none"
          autoCorrect={false}
          style={fonts.mono}
        />
      )}
      {error && <ErrorLine text={error} />}
      <SheetFoot>
        <Button
          size="l"
          icon="check"
          label={t('common.save')}
          busy={saving}
          onPress={() => onSave(sourceOf(kind, text))}
        />
        <Button size="l" look="soft" tone="grey" label={t('common.cancel')} disabled={saving} onPress={onCancel} />
      </SheetFoot>
    </Sending>
  );
}

type Account = OfficialFormLines['accounts'][number];
const nameOf = ({ name }: Account) => [name];

function Accounts({
  accounts,
  text,
  onChange,
}: {
  accounts: Account[];
  text: string;
  onChange: (text: string) => void;
}) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const query = useDeferredValue(typed).trim().toLowerCase();
  const find = useSearcher(accounts, nameOf);
  const named = new Set(find(query));
  const picked = accountsOf(text);
  return (
    <>
      <Text style={kit.muted}>
        {joined(t('mobile.tax4.forms.picked_count', { count: picked.length }), picked.join(', '))}
      </Text>
      <SearchBox placeholder={t('mobile.acc3.gl.search_account')} value={typed} onChangeText={setTyped} />
      <FlatList
        data={accounts.filter((account) => named.has(account) || account.code.toLowerCase().startsWith(query))}
        extraData={text}
        keyExtractor={({ code }) => code}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item: { code, name } }) => (
          <Tap
            role="checkbox"
            on={picked.includes(code)}
            onPress={() => onChange(toggled(text, code))}
            style={[kit.row, { minHeight: 46 }]}
          >
            <TickBox on={picked.includes(code)} />
            <Text style={[kit.text, kit.fill]} numberOfLines={2}>
              {`${code} ${name}`}
            </Text>
          </Tap>
        )}
      />
    </>
  );
}
