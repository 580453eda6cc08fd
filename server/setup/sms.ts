/*
 * Keeps a school's two gateways, for SMS and for voice, and its message templates, all for
 * administrators. The pieces of a gateway go out only as a mask: `setUpOf` hands out masked
 * gateways, the sender returns one with what it saw as `was`, and `setSMSConfig` puts the stored
 * pieces where the mask came back before it writes.
 */
import { keptSecret } from '../../contract/fields.ts'
import { Schools, SmsGateways, SmsTemplates } from '../../contract/setup/kinds.ts'
import { type GatewayTold, maskedRequest, type SchlSmsGateway, type SmsSetUp } from '../../contract/setup/sms.ts'
import type { Records } from '../core/records/records.ts'
import { admin, type Context, type Handlers, Refused, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { assertStill } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'

/** The pieces hold the school's credentials with its provider. */
function masked(gateway: SchlSmsGateway | undefined): GatewayTold {
  if (!gateway) return { found: false }
  const { smsType, smsURL } = gateway
  const [part1, part2, part3] = [gateway.part1, gateway.part2, gateway.part3].map(piece => piece && keptSecret)
  // `found` tells whether a request can be made from the gateway, so it can be false for one that
  // is stored.
  return { found: !!maskedRequest(gateway, '', ''), smsType, smsURL, part1, part2, part3 }
}

const setUpOf = (store: Records, schoolId: string): SmsSetUp => ({
  sms: masked(store.get(SmsGateways, `${schoolId}-SMS`)),
  voiceSMS: masked(store.get(SmsGateways, `${schoolId}-VoiceSMS`)),
})

function writtenIn({ store, asker }: Context, schoolId: string) {
  if (!store.get(Schools, schoolId)) throw new Refused()
  return { creationId: asker.userId, creationDate: new Date() }
}

export const methods: Handlers = {
  getSMS: admin(({ store }, schoolId) => setUpOf(store, schoolId)),

  setSMSConfig: admin((context, gateway, was) => {
    const { store } = context
    // True when exactly one of the two is empty.
    if (!gateway.smsType !== !gateway.smsURL)
      throw wrong('A provider takes both an SMS Type and an SMS URL. Leave both empty to send nothing.')
    const _id = `${gateway.schoolId}-${gateway.code}`
    // Nobody is shown a piece: one that comes back as its mask stays.
    const before = store.get(SmsGateways, _id)
    // `was` is what the sender was shown, so it is compared with the masked record; against the
    // raw one, a piece that is set would differ.
    assertStill(context, masked(before), was)
    const kept = (['part1', 'part2', 'part3'] as const).filter(piece => gateway[piece] === keptSecret)
    // With no gateway stored yet, a mask becomes `undefined` here and isn't saved as a piece.
    const pieces = Object.fromEntries(kept.map(piece => [piece, before?.[piece]]))
    // Later spreads win: stored pieces over masks, and the asker's id and the time over whatever
    // was sent.
    store.put(SmsGateways, { ...gateway, ...pieces, ...writtenIn(context, gateway.schoolId), _id })
    return setUpOf(store, gateway.schoolId)
  }),

  setSMSTemplate: admin((context, template, was) => {
    const _id = `${template.schoolId}-SMSTemplate-${template.templateCode}`
    assertStill(context, context.store.get(SmsTemplates, _id), was)
    context.store.put(SmsTemplates, { ...template, ...writtenIn(context, template.schoolId), _id })
  }),

  setSMSTemplateDel: admin(({ store }, id) => store.remove(SmsTemplates, store.need(SmsTemplates, id)._id)),
}

export const publications: Publishers = {
  getsmstemplate: admin(() => [records(SmsTemplates)]),
}

export const rules = [rule(SmsTemplates, { read: ['admin'] })]
