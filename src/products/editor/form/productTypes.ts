/** In the order of the menu. Each has a name in `product.templateTypes`. */
export const PRODUCT_TEMPLATE_TYPES = [
  'general',
  'food',
  'retail',
  'service',
  'electronics',
  'clothing',
  'equipment',
  'beauty',
  'furniture',
] as const
export type ProductTemplateType = (typeof PRODUCT_TEMPLATE_TYPES)[number]

/** The first match counts: a beauty salon with a café sells food. */
const INDUSTRY_WORDS: readonly (readonly [ProductTemplateType, RegExp])[] = [
  ['food', /餐饮|美食|食|restaurant|food|dining|cafe|beverage/],
  ['clothing', /服装|服飾|服饰|鞋|clothing|apparel|fashion/],
  ['electronics', /数码|數碼|电子|電子|electronic|digital/],
  ['beauty', /美容|美妆|美妝|护肤|護膚|美发|美髮|beauty|salon|cosmetic/],
  ['furniture', /家居|家装|家裝|建材|furniture|home/],
  ['retail', /零售|商超|便利|超市|retail|supermarket|grocery/],
  ['service', /服务|服務|咨询|諮詢|service|consult/],
]

/** What a store of this industry most likely sells. */
export function templateTypeForIndustry(industry = ''): ProductTemplateType {
  const words = industry.toLowerCase()
  return INDUSTRY_WORDS.find(([, pattern]) => pattern.test(words))?.[0] ?? 'general'
}
