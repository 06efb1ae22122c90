import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import type { Bom } from '../boms';
import { fetchEcos } from '../ecos';
import { mfgErr } from '../errors';

export type BomStep = 'approved' | 'active' | 'archived';

/** Change orders to which their new version belongs. */
const OWNING = ['draft', 'pending', 'approved'];

type Props = {
  bom: Bom;
  editable: boolean;
  /** The action that runs. */
  busy: string | null;
  onMove: (...steps: BomStep[]) => unknown;
  onDelete: () => Promise<unknown>;
};

/** What comes next for a recipe, by its state and by who looks at it. */
export function BomActions({ bom, editable, busy, onMove, onDelete }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, status } = bom;
  const claims = useAuthStore((session) => session.claims);
  const approves = hasPerm(claims, 'bom.approve');
  const opensEcos = useMenuAllowed()('/manufacturing/eco');
  const ecos = useFresh(() => fetchEcos({ bom_id: id }), { errorText: mfgErr });
  const owner = ecos.data?.find((eco) => eco.new_bom_id === id && OWNING.includes(eco.status));
  const locked = status === 'approved' || status === 'active';
  const moves = { busy: busy === 'status', disabled: busy !== null };
  const drop = async () => {
    const title = t('common.delete');
    if (await ask({ title, message: t('mobile.mfg2.m1.bom.confirm_delete'), yes: title, danger: true }))
      await onDelete();
  };
  const buttons = [
    status === 'draft' && owner && !opensEcos && (
      <Text key="owner" style={kit.text}>
        {t('mobile.mfg2.pln.eco.owned_by', { eco: owner.eco_no })}
      </Text>
    ),
    status === 'draft' && owner && opensEcos && (
      <Button
        key="eco"
        leads
        look="soft"
        icon="source-branch"
        label={t('mobile.mfg2.pln.eco.owned_by', { eco: owner.eco_no })}
        onPress={() => router.navigate({ pathname: '/manufacturing/eco/[id]', params: { id: owner.id } })}
      />
    ),
    status === 'draft' && !owner && approves && (ecos.data || ecos.error) && (
      <Button
        key="approve"
        tone="green"
        label={t('mobile.mfg2.m1.bom.approve_activate')}
        {...moves}
        onPress={async () => onMove('approved', 'active')}
      />
    ),
    status === 'approved' && approves && (
      <Button
        key="activate"
        tone="green"
        label={t('mobile.mfg2.m1.bom.activate')}
        {...moves}
        onPress={async () => onMove('active')}
      />
    ),
    locked && approves && (
      <Button
        key="archive"
        look="soft"
        tone="grey"
        label={t('mobile.mfg2.m1.bom.archive')}
        disabled={busy !== null}
        onPress={async () => onMove('archived')}
      />
    ),
    locked && hasPerm(claims, 'manufacturing.eco', 'bom.create') && (
      <Button
        key="change"
        leads
        look="soft"
        icon="source-branch"
        label={t('mobile.mfg2.pln.bom.lock.create_eco')}
        onPress={() => router.navigate({ pathname: '/manufacturing/eco/new', params: { bom: id } })}
      />
    ),
    editable && hasPerm(claims, 'bom.delete') && (
      <Button
        key="delete"
        look="line"
        tone="red"
        icon="trash-can-outline"
        label={t('common.delete')}
        disabled={busy !== null}
        onPress={drop}
      />
    ),
  ].filter(Boolean);
  return (
    <FormSection icon="cog-outline" title={t('mobile.mfg2.w3.actions')}>
      {buttons.length > 0 ? buttons : <Text style={kit.muted}>{t('mobile.mfg2.w3.no_actions')}</Text>}
    </FormSection>
  );
}
