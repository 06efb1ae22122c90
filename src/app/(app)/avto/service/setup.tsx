import { type Href, useRouter } from 'expo-router';
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { decimal, joined } from '@/ui/format';
import { RecordPage } from '@/ui/recordPage';
import { ListRow, MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { avtoErr } from '@/workspaces/avto/errors';
import { km } from '@/workspaces/avto/numbers';
import { type AvtoJobType, fetchBays, fetchJobTypes } from '@/workspaces/avto/serviceLists';

/** What the workshop works with: its bays, its standard jobs, its rules and its booking page. */
export default function ServiceSetup() {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((s) => s.claims);
  const [manages, serves] = [hasPerm(claims, 'avto.manage'), hasPerm(claims, 'avto.service')];
  const record = useFresh(
    async () => {
      const [bays, types] = await Promise.all([fetchBays(), fetchJobTypes()]);
      return { bays, types };
    },
    { errorText: avtoErr },
  );
  const open = (href: string) => () => router.navigate(href as Href);
  const badge = (active: boolean) =>
    active ? null : ({ label: t('mobile.mgmt.status_inactive'), tone: 'grey' } as const);
  const head = (title: string, href: string) => (
    <View style={kit.row}>
      <View style={kit.fill}>
        <SectionLabel>{title}</SectionLabel>
      </View>
      {serves && <Button size="s" look="soft" icon="plus" label={t('svcA.add')} onPress={open(href)} />}
    </View>
  );
  return (
    <RecordPage record={record}>
      {({ bays, types }) => (
        <>
          {(manages || serves) && (
            <MenuGroup>
              {manages && (
                <MenuRow
                  first
                  icon="cog-outline"
                  tint="grey"
                  title={t('svcA.settings_title')}
                  subtitle={t('mobile.avto2.svc_settings_sub')}
                  subLines={3}
                  onPress={open('/avto/service/settings')}
                />
              )}
              {serves && (
                <MenuRow
                  first={!manages}
                  icon="calendar-clock"
                  tint="blue"
                  title={t('lifeA.booking_title')}
                  subtitle={t('mobile.avto2.booking_sub')}
                  subLines={2}
                  onPress={open('/avto/service/booking-settings')}
                />
              )}
            </MenuGroup>
          )}
          {head(t('svcA.bays_title'), '/avto/service/bay')}
          {bays.length === 0 && <Text style={kit.muted}>{t('mobile.avto2.no_bays')}</Text>}
          {bays.map(({ id, name, kind, active }) => (
            <ListRow
              key={id}
              icon="garage-variant"
              tint={active ? 'blue' : 'grey'}
              title={name}
              subtitle={codeText('svcA.bk_', kind)}
              badge={badge(active)}
              onPress={serves ? open(`/avto/service/bay?id=${encodeURIComponent(id)}`) : undefined}
            />
          ))}
          {head(t('svcA.job_types_title'), '/avto/service/job-type')}
          {types.length === 0 && <Text style={kit.muted}>{t('mobile.avto2.no_job_types')}</Text>}
          {types.map((type) => (
            <ListRow
              key={type.id}
              icon="wrench-clock"
              tint={type.active ? 'purple' : 'grey'}
              title={type.name}
              subtitle={aboutType(t, type)}
              subLines={3}
              badge={badge(type.active)}
              onPress={serves ? open(`/avto/service/job-type?id=${encodeURIComponent(type.id)}`) : undefined}
            />
          ))}
        </>
      )}
    </RecordPage>
  );
}

function aboutType(t: TFunction, { category, norm_hours, rate, every_km, every_months, norms }: AvtoJobType) {
  const hour = t('svcA.h');
  const again = [every_km && km(every_km), every_months && t('svcA.months_n', { n: every_months })];
  return joined(
    category,
    `${decimal(norm_hours)} ${hour}`,
    rate === null ? t('svcA.default') : `${decimal(rate)} ₼/${hour}`,
    again.filter(Boolean).join(' / '),
    norms.length > 0 && t('svcA.norms_n', { n: norms.length }),
  );
}
