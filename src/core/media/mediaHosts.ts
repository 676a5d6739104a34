import { ref } from 'vue'
import { apiClient } from '@/core/http/client'
import { asRecord } from '@/core/records'
import { storedRecord } from '@/core/storage/storedRecord'
import { settings } from '../settings'

export const MAX_MEDIA_PROCESS_HOSTS = 10

const HOST_NAME = /^(?=.{1,253}$)([a-z0-9]([a-z0-9-]{0,61}[a-z0-9])?\.)+[a-z0-9]([a-z0-9-]{0,61}[a-z0-9])?$/
const BUCKET = /^[a-z0-9][a-z0-9-]*\.oss(-[a-z0-9-]+)?$/
const SIGNATURE = /signature|credential|security-token|accesskeyid|^expires$|^token$/i

const storedHosts = storedRecord({ key: 'tarvo-media-process-hosts-v1', read: readHosts })

/** Hosts that the service announced; they scale pictures on request like the maker's own. */
export const mediaProcessHosts = ref<readonly string[]>(storedHosts.read() ?? [])

function readHosts(value: unknown): string[] | null {
  if (!Array.isArray(value) || value.length > MAX_MEDIA_PROCESS_HOSTS) return null
  const names = value.filter((entry) => typeof entry === 'string').map((entry) => entry.trim().toLowerCase())
  const hosts = [...new Set(names)].filter((name) => HOST_NAME.test(name))
  return value.length > 0 && hosts.length === 0 ? null : hosts
}

/** False, with nothing changed, when the list is not valid. */
export function setMediaProcessHosts(value: unknown): boolean {
  const hosts = readHosts(value)
  if (!hosts) return false
  mediaProcessHosts.value = hosts
  storedHosts.write(hosts)
  return true
}

export async function refreshMediaHosts(): Promise<void> {
  try {
    const { data } = await apiClient.get('/media-config', { silent: true, timeout: 8000 })
    setMediaProcessHosts(asRecord(data).processHosts)
  } catch {
    // Pictures load in full size from hosts that are not known yet.
  }
}

function parseUrl(address: string): URL | null {
  try {
    return new URL(address)
  } catch {
    return null
  }
}

function isBucketHost(host: string): boolean {
  const domain = `.${settings.mediaStoreDomain.toLowerCase()}`
  return (
    settings.mediaStoreDomain !== '' && host.endsWith(domain) && BUCKET.test(host.slice(0, -domain.length))
  )
}

/** Whether the host of an address scales pictures and takes stills of videos on request. */
export function isMediaHost(address: string): boolean {
  const url = parseUrl(address)
  if (!url || !/^https?:$/.test(url.protocol) || url.username || url.password) return false
  const host = url.hostname
  return (
    isBucketHost(host) ||
    settings.mediaHosts.includes(host) ||
    host === parseUrl(settings.mediaBaseUrl)?.hostname ||
    mediaProcessHosts.value.includes(host)
  )
}

/** Signed addresses open a file for a while and stop working when they are changed. */
export function isSignedUrl(address: string): boolean {
  const names = parseUrl(address)?.searchParams.keys() ?? []
  return [...names].some((name) => SIGNATURE.test(name))
}
