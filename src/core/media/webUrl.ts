/** Whether others can open a medium, too. A service on the app's own address names its media by their path. */
export function isWebUrl(value: unknown): value is string {
  return typeof value === 'string' && /^(https?:\/\/|\/(?!\/))/.test(value)
}
