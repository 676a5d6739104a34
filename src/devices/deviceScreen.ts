import type { Device } from '@/core/api/devices'
import type { Orientation } from '@/core/media/orientation'
import type { IconName } from '@/ui/icons'

/** How a display hangs: as somebody chose, else as its resolution tells. */
export function deviceOrientation(
  device: Pick<Device, 'orientation' | 'screenResolution'> | null | undefined,
): Orientation | undefined {
  const chosen = device?.orientation
  if (chosen === 'portrait' || chosen === 'landscape') return chosen
  const [width = 0, height = 0] = (device?.screenResolution ?? '').split(/[x×*]/i).map(Number)
  if (!(width > 0 && height > 0) || width === height) return undefined
  return width > height ? 'landscape' : 'portrait'
}

export function deviceKindIcon(orientation: Orientation | undefined): IconName {
  return orientation ? `device-${orientation}` : 'monitor'
}

/** Isolated, or Arabic would turn width and height round. */
export function resolutionText(resolution = ''): string {
  return resolution && `\u2066${resolution.replace(/\s*[x×*]\s*/i, '\u00a0×\u00a0')}\u2069`
}
