import type { Orientation } from '@/core/media/orientation'
import type { DeviceLookup } from '../api'

/** A text of the catalog, still to be written in the merchant's language. */
export type Wording = [key: string, params?: Record<string, string>]

/** What is wrong with a device ID as it was typed or scanned, or null. */
export function deviceCodeProblem(code: string): Wording | null {
  if (!code) return ['dev.codeRequired']
  return /^[A-Za-z0-9_-]{1,128}$/.test(code) ? null : ['dev.codeInvalid']
}

/** Why a display cannot be bound, or null for one that can, or of which nothing is known. */
export function lookupRefusal({ status, storeName }: Partial<DeviceLookup>): Wording | null {
  switch (status) {
    case 'bound_to_you':
      return storeName ? ['dev.lookupBoundToStore', { store: storeName }] : ['dev.lookupBoundToYou']
    case 'not_found':
      return ['dev.lookupNotFound']
    case 'not_registered':
      return ['dev.lookupNotRegistered']
    case 'bound':
      return ['dev.lookupBound']
    default:
      return null
  }
}

export interface ReportedScreen {
  orientation: Orientation
  resolution: string
}

export function reportedScreen({
  orientation,
  screenResolution,
}: Partial<DeviceLookup>): ReportedScreen | null {
  const isKnown = orientation === 'portrait' || orientation === 'landscape'
  return isKnown && screenResolution ? { orientation, resolution: screenResolution } : null
}
