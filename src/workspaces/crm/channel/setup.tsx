/*
 * Shows what has to be done outside the app before leads arrive: the state of the WhatsApp number,
 * and the address and keys to copy into the source. Both panels only display the channel and
 * change nothing in it; whatever actions belong to the setup are passed in as children.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { ErrorLine } from '@/ui/errorLine';
import { fmtDateTime, joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import type { IntakeChannel } from '../channels';
import { Copyable } from './copyable';

/** The company's own number: it is connected on a computer. */
export function WhatsAppNumber({ of: { wa_connected, wa_info } }: { of: IntakeChannel }) {
  const { t } = useTranslation();
  // The info may be null even where the number is connected, so the fields can be undefined. The
  // name line drops what is missing, and the date is formatted only if there is one.
  const { verified_name, display_phone_number, coexistence, connected_at } = wa_info ?? {};
  return (
    <Panel title={t('mobile.crm2.intake3.wa_connect_title')}>
      {wa_connected && (
        <>
          <Text style={[kit.strong, { color: TINT.green.fg }]}>{t('mobile.crm2.intake3.wa_connected')}</Text>
          <Text style={kit.text}>{[verified_name, display_phone_number].filter(Boolean).join(' ')}</Text>
          <Text style={kit.muted}>
            {joined(
              t(coexistence ? 'mobile.crm2.intake3.wa_coexist' : 'mobile.crm2.intake3.wa_not_coexist'),
              connected_at && fmtDateTime(connected_at),
            )}
          </Text>
        </>
      )}
      <Text style={kit.muted}>{t('mobile.crm2.intake3.wa_on_web')}</Text>
    </Panel>
  );
}

/**
 * A null url makes Setup show an error line in place of the address, so that nobody copies one
 * that may have been replaced by a renewed token.
 */
type SetupProps = {
  /** Without `url` while nobody knows whether it is still the right one. */
  of: Omit<IntakeChannel, 'url'> & { url: string | null };
  children: ReactNode;
};

/** What has to be entered where the leads come from. */
export function Setup({ of, children }: SetupProps) {
  const { t } = useTranslation();
  const { kind, url, google_key, meta_verify_token } = of;
  // Meta and WhatsApp channels both need a callback URL together with a verify token. Google shows
  // its key instead, and other kinds just the address and the instructions.
  const isMeta = kind === 'meta' || kind === 'whatsapp';
  return (
    <Panel gap={12}>
      {url ? (
        <Copyable label={isMeta ? 'Callback URL' : t('crm.intake.url')} value={url} />
      ) : (
        <ErrorLine text={t('crm.intake.url_unknown')} />
      )}
      {kind === 'google' && google_key && <Copyable label={t('crm.intake.google_key')} value={google_key} />}
      {isMeta && meta_verify_token && <Copyable label={t('crm.intake.verify_token')} value={meta_verify_token} />}
      <Text style={kit.text} selectable>
        {kind === 'whatsapp' ? t('mobile.crm2.intake3.wa_how') : codeText('crm.intake.', `${kind}_how`, '')}
      </Text>
      {children}
    </Panel>
  );
}
