import { serviceErrorText, type ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { purchasesHidden } from '@/core/platform/platform'

export type BindFailureKind =
  'quota_exceeded' | 'invalid' | 'store_unavailable' | 'code_changed' | 'already_bound' | 'failed'

const KIND_BY_ERROR_CODE = new Map<unknown, BindFailureKind>([
  ['store_not_found', 'store_unavailable'],
  ['device_not_found', 'code_changed'],
  ['device_already_bound', 'already_bound'],
  ['invalid_binding', 'invalid'],
])

/** The service refuses by number in its envelope, and by name in the body of an HTTP error. */
export function classifyBindError({ code, response }: ApiError): BindFailureKind {
  if (code !== undefined && !response) {
    return code === 403 ? 'quota_exceeded' : code === 400 ? 'invalid' : 'failed'
  }
  const body = response?.data as { data?: { errorCode?: unknown } | null } | null | undefined
  return KIND_BY_ERROR_CODE.get(body?.data?.errorCode) ?? 'failed'
}

export function bindFailureText(kind: BindFailureKind, error: ApiError): string {
  switch (kind) {
    case 'quota_exceeded':
      return t(purchasesHidden() ? 'iosApp.bindQuota' : 'bindFeedback.reasonQuota')
    case 'store_unavailable':
      return t('bindFeedback.reasonStore')
    case 'code_changed':
      return t('bindFeedback.reasonCodeChanged')
    case 'already_bound':
      return t('bindFeedback.reasonAlreadyBound')
    case 'invalid':
      return serviceErrorText(error) || t('dev.bindFailed')
    case 'failed':
      return t('dev.bindFailed')
  }
}
