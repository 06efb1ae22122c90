import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ApiError, keptAnswer } from '@/core/api';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { BACK, Keypad } from '@/ui/keypad';
import { ListField } from '@/ui/listField';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { mfgErr } from '../errors';
import { signInOperator } from '../floorPasses';
import type { FloorOperator } from '../floorStore';
import { fetchMfgSettings, type MfgSettings, SETTINGS } from '../settings';
import { fetchOperators, OPERATORS } from '../shopfloor';

const LONGEST = 6;

type Props = {
  /** The work centre that the phone stands at. */
  center: string | null;
  onLogin: (operator: FloorOperator) => void;
  /** The server no longer knows the work centre. */
  onNoCenter?: () => void;
};

/** Asks who works here: by a PIN, or by name where the company wants none. */
export function OperatorLogin({ center, onLogin, onNoCenter }: Props) {
  const { t } = useTranslation();
  const [pin, setPin] = useState('');
  const { busy, error, setError, run } = useAction((e) => mfgErr(e));
  const isOpen = useRef(false);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  const clear = t('mobile.mfg2.floor.clear');
  const press = (key: string) => {
    if (key === clear) return setPin('');
    if (key === BACK) return setPin((typed) => typed.slice(0, -1));
    setError(null);
    setPin((typed) => (typed + key).slice(0, LONGEST));
  };
  const enter = async () => {
    if (pin.length < 4) return setError(t('mobile.mfg2.floor3.pin_len'));
    const isIn = await run('sign in', async () => {
      try {
        const operator = await signInOperator(pin, center);
        if (isOpen.current) onLogin(operator); // else he has gone, and somebody else may work here by now
      } catch (e) {
        if (e instanceof ApiError && e.code === 'work_center_not_found') onNoCenter?.();
        throw e;
      }
    });
    if (!isIn) setPin('');
  };
  return (
    <PageScroll>
      <Panel title={t('mobile.mfg2.floor.pin_title')} gap={12}>
        <Text style={kit.muted}>{t('mobile.mfg2.floor.pin_hint')}</Text>
        <Text
          accessibilityLabel={`${t('mobile.mfg2.floor.pin_placeholder')}: ${pin.length}`}
          style={[
            fonts.displayMedium,
            { fontSize: 30, textAlign: 'center', color: pin ? colors.text : colors.textMuted },
          ]}
        >
          {pin ? '•'.repeat(pin.length) : t('mobile.mfg2.floor.pin_placeholder')}
        </Text>
        {error && <Notice tone="red" text={error} />}
        <Keypad corner={clear} onKey={press} disabled={busy !== null} />
        <Button
          size="l"
          label={t('mobile.mfg2.floor.pin_enter')}
          disabled={!pin}
          busy={busy !== null}
          onPress={enter}
        />
      </Panel>
      <ByName onLogin={onLogin} />
    </PageScroll>
  );
}

/** Only where the company wants no PINs. Without a word from it, it does. */
function ByName({ onLogin }: Pick<Props, 'onLogin'>) {
  const { t } = useTranslation();
  const settings = useFresh(fetchMfgSettings, { focus: false, copy: () => keptAnswer<MfgSettings>(SETTINGS) });
  const isOpen = settings.data?.tablet_pin_required === false;
  const operators = useFresh(isOpen ? fetchOperators : null, {
    focus: false,
    copy: () => keptAnswer<Awaited<ReturnType<typeof fetchOperators>>>(OPERATORS),
    errorText: mfgErr,
  });
  const [chosen, choose] = useState<string | null>(null);
  const [name, setName] = useState('');
  if (!isOpen) return null;

  const known = operators.data ?? [];
  const picked = known.find(({ user_id }) => user_id === chosen);
  const typed = known.length === 0 ? name.trim() : '';
  const operator = picked
    ? { user_id: picked.user_id, name: picked.name }
    : typed
      ? { user_id: null, name: typed }
      : null;
  return (
    <Panel title={t('mobile.mfg2.floor.no_pin_title')} gap={12}>
      <Text style={kit.muted}>{t('mobile.mfg2.floor.no_pin_hint')}</Text>
      {(known.length > 0 || operators.error) && (
        <ListField
          list={operators}
          title={t('mobile.mfg2.floor.operator_pick')}
          placeholder={t('mobile.mfg2.floor.operator_pick')}
          icon="account-hard-hat-outline"
          options={known.map((one) => ({ id: one.user_id, label: one.name }))}
          selectedId={chosen ?? undefined}
          onSelect={choose}
        />
      )}
      {known.length === 0 && (operators.data || operators.error) && (
        <Field
          accessibilityLabel={t('mobile.mfg2.floor.operator_name')}
          placeholder={t('mobile.mfg2.floor.operator_name')}
          value={name}
          onChangeText={setName}
        />
      )}
      <Button
        tone="grey"
        label={t('mobile.mfg2.floor.continue')}
        disabled={!operator}
        onPress={() => {
          if (operator) onLogin(operator);
        }}
      />
    </Panel>
  );
}
