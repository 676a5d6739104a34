import { apiClient } from '@/core/http/client'
import { isRecord } from '@/core/records'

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
  return apiClient.get<SupportContactInfo>('/support/contacts', { silent: true })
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
  const values: Record<string, unknown> = isRecord(contacts) ? contacts : {}
  return SUPPORT_CHANNELS.flatMap((channel) => {
    const given = values[channel]
    const value = typeof given === 'string' ? given.trim() : ''
    return value ? [{ channel, value, href: supportChannelHref(channel, value) }] : []
  })
}
