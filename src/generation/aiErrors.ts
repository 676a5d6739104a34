/*
 * Turns the raw text of a failed generation into a code, a friendly sentence and a hint. An
 * ordered table of patterns gives the code, and the code picks both sentences from the message
 * catalog. The order of the table is part of the logic: narrow rules must stand before the broad
 * ones that would also match their texts.
 */
import { t } from '@/core/messages/catalog'

/** What a failure's technical text contains. The first rule that matches decides. */
const aiErrorRules = [
  ['E_FONT', /no chinese font loaded|D1.*font/i],
  ['E_STORAGE', /storage not configured|cannot persist|SaveBytes failed|SaveRemoteFile/i],
  ['E_NO_API_KEY', /(POE|AI) (API )?key not configured|api_key/i],
  ['E_IMAGES_API', /Images API is not enabled|permission_denied.*image/i],
  [
    'E_AUTH',
    /HTTP 40[13]|unauthorized|forbidden|invalid api key|认证失败|AuthenticationError|InvalidAccessKey|SignatureDoesNotMatch|InvalidAuthorization|InvalidCredential|AccessDenied|InvalidAccountStatus/i,
  ],
  ['E_ACCOUNT_OVERDUE', /AccountOverdue|ServiceOverdue|overdue balance|账号欠费|余额.{0,4}(不足|逾期)/i],
  [
    'E_MODEL_NOT_OPEN',
    /ModelNotOpen|ServiceNotOpen|ClosedEndpoint|InvalidEndpointOrModel|模型服务|未开通|not activated|free trial quota/i,
  ],
  [
    'E_RATE_LIMIT',
    /HTTP 429|rate.?limit|too many requests|频率|RateLimitExceeded|RequestBurstTooFast|ServerOverloaded|QuotaExceeded|FlowLimitExceeded|InflightBatchsize|TooManyRequests/i,
  ],
  [
    'E_UPSTREAM_5XX',
    /HTTP 5\d\d|bad gateway|cloudflare|520|service unavailable|InternalServiceError|InternalServiceTimeout|ServiceUnavailableTemp/i,
  ],
  ['E_POE_BOT_PATH', /Model does not support responses method/i],
  ['E_R2V_UNSUPPORTED', /task_type r2v does not support model|r2v.*not support/i],
  ['E_MODEL_INCOMPAT', /model.*not.*support|unsupported.*model/i],
  [
    'E_FACE_NOT_ALLOWED',
    /PrivacyInformation|contain.{0,8}real person|不支持.*真人|face.*not.*allowed|含有真人|包含真人/i,
  ],
  ['E_COPYRIGHT', /PolicyViolation|copyright|版权/i],
  [
    'E_CONTENT_SAFETY',
    /SensitiveContentDetected|RiskDetection|SevereViolation|Violence|content.{0,12}(safety|moderation|sensitive|policy)|审核|敏感信息|违规/i,
  ],
  ['E_NO_IMAGE', /no images? generated|no image URL|returned no image/i],
  ['E_NO_VIDEO', /no video URL|returned no video/i],
  ['E_PARSE', /base64 decode|response parse failed/i],
  ['E_TIMEOUT', /context deadline exceeded|deadline|timeout|超时|timed out/i],
  ['E_NETWORK', /network|ENOTFOUND|ECONNREFUSED|EAI_AGAIN|connection refused|dial tcp/i],
  ['E_ENCODING', /byte 0x[\da-f]{2}.*invalid|utf-8.*invalid|encoding/i],
  ['E_TOKEN_LIMIT', /OutofContextError|exceed.{0,12}max.{0,12}tokens|上下文长度|context length/i],
  [
    'E_PARAM',
    /InvalidParameter|MissingParameter|invalid_request_error|InvalidImageURL|missing.*field|参数错误|参数值不合法/i,
  ],
  ['E_GENERIC', /API error|generation failed|生成失败|创作失败/i],
] as const satisfies [string, RegExp][]

/**
 * Derived from the table, so a new rule widens this type by itself; its code then needs an "f" and
 * an "h" text under `error.` in the catalog.
 */
export type AiErrorCode = (typeof aiErrorRules)[number][0] | 'E_UNKNOWN'

export interface AiError {
  code: AiErrorCode
  /** What happened, in the merchant's words. */
  friendly: string
  /** What to do next. */
  hint: string
  /** The provider's own text, for administrators. */
  technical?: string
}

/** The friendly text of a class ("f") or its hint ("h"). */
export function aiErrorText(code: AiErrorCode, part: 'f' | 'h'): string {
  return t(`error.${code}.${part}`)
}

export function classifyAiError(text: string | null | undefined): AiError {
  const technical = text?.trim() ?? ''
  // "r2v: this model does not support it" also fits E_MODEL_INCOMPAT, and gets E_R2V_UNSUPPORTED
  // only because that rule comes first. The patterns match anywhere in the text, so "task 15203
  // broke" counts as E_UPSTREAM_5XX for the 520 inside it.
  const rule = aiErrorRules.find(([, pattern]) => pattern.test(technical))
  // Null, undefined and blank texts become E_UNKNOWN, while a text that no rule knows becomes
  // E_GENERIC and keeps its wording in `technical`.
  const code = technical ? (rule?.[0] ?? 'E_GENERIC') : 'E_UNKNOWN'
  // For an empty text the spread adds nothing, so the `technical` key is absent instead of holding
  // an empty string.
  return {
    code,
    friendly: aiErrorText(code, 'f'),
    hint: aiErrorText(code, 'h'),
    ...(technical && { technical }),
  }
}
