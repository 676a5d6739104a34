interface AccountTimeZone {
  id: string
  /** Names its text in `set.zones`. */
  name: string
}

export const ACCOUNT_TIME_ZONES = [
  { id: 'UTC', name: 'utc' },
  { id: 'Asia/Hong_Kong', name: 'hongKong' },
  { id: 'Asia/Shanghai', name: 'shanghai' },
  { id: 'Asia/Tokyo', name: 'tokyo' },
  { id: 'Asia/Singapore', name: 'singapore' },
  { id: 'Asia/Riyadh', name: 'riyadh' },
  { id: 'Asia/Dubai', name: 'dubai' },
  { id: 'Asia/Qatar', name: 'qatar' },
  { id: 'Asia/Kuwait', name: 'kuwait' },
  { id: 'Asia/Bahrain', name: 'bahrain' },
  { id: 'Asia/Muscat', name: 'muscat' },
  { id: 'Asia/Amman', name: 'amman' },
  { id: 'Africa/Cairo', name: 'cairo' },
  { id: 'Africa/Casablanca', name: 'casablanca' },
  { id: 'America/New_York', name: 'newYork' },
  { id: 'America/Los_Angeles', name: 'losAngeles' },
  { id: 'Europe/London', name: 'london' },
  { id: 'Europe/Paris', name: 'paris' },
  { id: 'Australia/Sydney', name: 'sydney' },
] as const satisfies readonly AccountTimeZone[]
