import { apiClient } from '@/core/http/client'
import { readAnswer } from '@/core/http/readAnswer'
import { asRecord, asText } from '@/core/records'

/** In the order in which they are always listed. */
export const SUPPORT_CHANNELS = ['whatsapp', 'wechat', 'phone', 'email'] as const
export type SupportChannelName = (typeof SUPPORT_CHANNELS)[number]

/** How to reach the people who help. The service sends what its operator has set up. */
export type SupportContactInfo = Partial<Record<SupportChannelName, string>>

export interface SupportChannel {
  channel: SupportChannelName
  value: string
  /** Opens the channel; empty where the value can only be copied. */
  href: string
}

/** What following a channel's link does. */
export const SUPPORT_CHANNEL_ACTIONS = {
  wechat: 'copy',
  whatsapp: 'open',
  phone: 'call',
  email: 'email',
} as const satisfies Record<SupportChannelName, string>

/** Refused with 404 where no channel is set up. */
export function getSupportContacts() {
  return readAnswer(apiClient.get('/support/contacts', { silent: true }), (value): SupportContactInfo =>
    asRecord(value),
  )
}

function supportChannelHref(channel: SupportChannelName, value: string): string {
  switch (channel) {
    case 'phone':
      return /^\+?[\d ()-]{5,30}$/.test(value) ? `tel:${value.replace(/[ ()-]/g, '')}` : ''
    case 'whatsapp':
      return /^\+?[1-9]\d{6,14}$/.test(value) ? `https://wa.me/${value.replace('+', '')}` : ''
    case 'email':
      return /^[^\s<>@]+@[^\s<>@]+\.[^\s<>@]+$/.test(value) ? `mailto:${value}` : ''
    case 'wechat':
      return ''
  }
}

export function buildSupportChannels(contacts?: SupportContactInfo | null): SupportChannel[] {
  return SUPPORT_CHANNELS.flatMap((channel) => {
    const value = asText(contacts?.[channel]).trim()
    return value ? [{ channel, value, href: supportChannelHref(channel, value) }] : []
  })
}
