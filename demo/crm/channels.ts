/*
 * Takes in leads from outside channels and serves the settings of those channels. An incoming
 * payload goes through receive, which ends in a new lead, a note that the person is known, or
 * nothing, and writes the outcome to the channel's log in each case. That log, newest first, also
 * feeds the counts shown in the list and decides whose turn it is to own the next lead. The setup
 * takes ids from the lead sources and campaigns, so both tables must be filled before it runs.
 */
import type { Company } from '../company';
import { at, body, type Ctx, find, need, now, type Row, refuse, uuid } from '../kit';
import { crmBook } from './book';

const KINDS = ['website', 'whatsapp', 'meta', 'google', 'api'];
const NAMES = ['Saytdakı forma', 'WhatsApp nömrəsi', 'Instagram formaları', 'Google reklamı', 'Tərəfdaş portalı'];
const SECRETS = ['meta_page_token', 'meta_app_secret'];
const addressOf = (token: string) => `https://tarquen.example/api/intake/${token}`;

/** Where leads come in by themselves. */
export function crmChannels(company: Company) {
  const { app, tables } = company;
  const book = crmBook(company);
  const [source, campaign] = [tables.leadSources, tables.campaigns];
  // The position in KINDS picks the values from NAMES and the short lists below, so a new kind
  // must be added to them in step. Owner mode and owners both use i % 3 and so stay paired:
  // google, at 3, wraps to 0 and gets round_robin with two owners.
  tables.crmChannels = KINDS.map((kind, i): Row => {
    const isWhatsApp = kind === 'whatsapp';
    return {
      ...{
        id: uuid(`crm channel ${kind}`),
        kind,
        name: NAMES[i],
        is_active: kind !== 'api',
        source_id: source[[0, 1, 1, 2, 3][i]].id,
      },
      ...{ campaign_id: i === 2 ? campaign[0].id : null, campaign: i === 2 ? campaign[0].name : null },
      ...{ product: i === 3 ? 'Həftəlik çatdırılma' : null, owner_mode: ['round_robin', 'fixed', 'none'][i % 3] },
      owner_ids: [['seller', 'sales-head'], ['seller'], []][i % 3].map((key) => uuid(`person ${key}`)),
      ...{ notify_sms: isWhatsApp, meta_verify_token: ['meta', 'whatsapp'].includes(kind) ? 'xezer-2026' : null },
      ...{ google_key: kind === 'google' ? 'g-7f3a91' : null, ads_only: true, wa_app_id: null, wa_config_id: null },
      ad_rules: isWhatsApp
        ? [
            {
              ...{ match: 'soyuducu', modules: 'Soyuducu icarəsi', product: 'Soyuducu' },
              ...{ campaign_id: campaign[0].id, campaign: campaign[0].name },
            },
          ]
        : [],
      field_map: kind === 'website' ? { full_name: 'name', tel: 'phone', shop: 'company' } : {},
      ...{ url: addressOf(uuid(`token ${kind}`)), meta_page_token: null, meta_app_secret: isWhatsApp ? 'set' : null },
      wa_connected: isWhatsApp,
      wa_info: isWhatsApp
        ? {
            ...{ verified_name: 'Xəzər Ticarət', display_phone_number: '+994 50 210 10 10', coexistence: true },
            connected_at: at(-80),
          }
        : null,
      log: [],
    };
  });

  // The log is taken out and only summed up, and its first entry is the latest because receive
  // adds at the front.
  const listed = ({ log, ...one }: Row) => ({
    ...one,
    source_name: tables.leadSources.find((row) => row.id === one.source_id)?.name ?? null,
    owner_names: one.owner_ids.map(book.userName),
    received_count: log.length,
    last_received_at: log[0]?.at ?? null,
  });
  // For the names in SECRETS the card tells only whether a value is set. Setting the name itself
  // to undefined overrides what listed spread in, and JSON then leaves it out.
  const card = (one: Row) => ({
    ...listed(one),
    ...Object.fromEntries(
      SECRETS.flatMap((name) => [
        [`${name}_set`, !!one[name]],
        [name, undefined],
      ]),
    ),
    log: one.log,
  });
  /** What comes in makes a lead, unless it is known or comes from no advertisement. */
  function receive(channel: Row, payload: Record<string, string>) {
    const { name, phone, ad, message } = payload;
    // Only an open lead with the same phone counts as known; if all earlier ones are closed, a new
    // lead is made.
    const known = book
      .duplicatesOf({ phone })
      .leads.map(({ id }) => find(tables.crmLeads, id))
      .find(book.isOpenLead);
    // The first rule whose text occurs in the advertisement wins, whatever the case of the
    // letters, so the order of ad_rules matters. Without an advertisement no rule applies.
    const rule = channel.ad_rules.find((row: Row) => ad?.toLowerCase().includes(row.match.toLowerCase()));
    const isChat = channel.kind === 'whatsapp';
    // Logs the outcome and builds the answer from the same values, so each way out of receive must
    // pass through here to be counted.
    const write = (status: string, lead?: Row) => {
      const row = { status, lead_id: lead?.id ?? null, lead_doc_no: lead?.doc_no ?? null };
      const entry = { id: crypto.randomUUID(), at: now(), error: null, payload, ...row };
      channel.log.unshift(entry);
      return { status, lead_id: row.lead_id, doc_no: row.lead_doc_no };
    };
    // Stands before the advertisement check, so a known person who writes without coming from an
    // advertisement is logged as chat, not ignored.
    if (known) return write(isChat ? 'chat' : 'repeat', known);
    if (isChat && channel.ads_only && !rule) return write('ignored');
    // Uses the log's length before this entry is added: with two owners, lengths 0, 1 and 2 give
    // the first, the second and the first again. Repeats and ignored messages move the turn too.
    // The minimum of 1 avoids a remainder by zero when there are no owners.
    const turn = channel.log.length % Math.max(1, channel.owner_ids.length);
    const fields = {
      ...{ name, phone, note: message ?? null, source_id: channel.source_id, modules: rule?.modules ?? null },
      ...{ campaign_id: rule?.campaign_id ?? channel.campaign_id, product: rule?.product ?? channel.product },
      owner_id: channel.owner_mode === 'none' ? null : (channel.owner_ids[turn] ?? null),
    };
    return write('created', book.newLead(fields, null, 'intake', channel.name));
  }

  const admin = (c: Ctx) => need(c, 'crm.settings');
  const one = (c: Ctx) => (admin(c), find(tables.crmChannels, c.req.param('id')));
  app.get('/crm/channels', (c) => c.json((admin(c), tables.crmChannels.map(listed))));
  app.get('/crm/channels/:id', (c) => c.json(card(one(c))));
  /** A secret that comes as nothing stays, and an empty one goes. */
  const write = (channel: Row, sent: Record<string, any>) => {
    if (!String(sent.name ?? '').trim()) refuse(422, 'name_required', 'A name is needed');
    const secrets = SECRETS.map((name) => [name, sent[name] === null ? channel[name] : sent[name] || null]);
    // The secrets go last, or a null in the sent data would wipe the stored value that was just
    // chosen to stay.
    return Object.assign(channel, sent, Object.fromEntries(secrets));
  };
  app.post('/crm/channels', async (c) => {
    admin(c);
    const id = crypto.randomUUID();
    const channel = write({ id, url: addressOf(id), log: [], wa_connected: false, wa_info: null }, await body(c));
    tables.crmChannels.push(channel);
    return c.json(card(channel), 201);
  });
  app.put('/crm/channels/:id', async (c) => {
    const channel = one(c);
    // The stored kind is put after the sent fields, so an update can't change it.
    return c.json(card(write(channel, { ...(await body(c)), kind: channel.kind })));
  });
  // Only the address changes; the channel keeps its id, log and settings.
  app.post('/crm/channels/:id/new-token', (c) =>
    c.json(card(Object.assign(one(c), { url: addressOf(crypto.randomUUID()) }))),
  );
  app.post('/crm/channels/:id/test', async (c) => {
    const channel = one(c);
    const sent = await body(c);
    if (!String(sent.phone ?? '').trim()) refuse(422, 'phone_required', 'A phone number is needed');
    // A test is a real intake: it can create a lead, and it adds to the log and so moves the
    // owners' turn.
    return c.json(receive(channel, sent as Record<string, string>));
  });
  return { receive };
}
