import { formatMoney } from '@/core/format/money'
import { t } from '@/core/messages/catalog'
import { productMediaList, type Product } from '@/products/productRecord'
import type { LayoutPreviewProduct } from '@/templates/views/layoutDrawing'
import type { TemplateSlot } from '../../adTemplateData'

const CHILLI = '\u{1F336}'

/** What stands in each place of a layout, in the places' order; nothing where there is no product. */
export function productDisplayLines(
  slots: readonly TemplateSlot[],
  products: readonly Product[],
): (LayoutPreviewProduct | null)[] {
  const known = new Map(products.map((product) => [product.id, product]))
  return slots.map(({ productId, imageIndex, showFields }) => {
    const product = known.get(productId)
    if (!product) return null
    const pictures = productMediaList(product).filter(({ type }) => type === 'image')
    return { imageUrl: pictures[imageIndex]?.url ?? '', displayLines: linesOf(product, showFields) }
  })
}

function linesOf(product: Product, fields: readonly string[]): string[] {
  const { name, nameForeign = '', spicyLevel = 0 } = product
  const shows = (field: string) => fields.includes(field)
  return [
    shows('name') ? name : '',
    shows('nameForeign') ? nameForeign : '',
    shows('spicyLevel') ? CHILLI.repeat(Math.max(0, spicyLevel)) : '',
    priceLine(product, shows),
    discountLine(product, shows),
  ].filter(Boolean)
}

const memberPriceText = (price: number) => t('adPreview.memberPrice', { price: formatMoney(price) })
const regularPriceText = (price: number) => t('adPreview.regularPrice', { price: formatMoney(price) })

type Shows = (field: string) => boolean

function priceLine({ price, discountPrice = 0, memberPrice = 0 }: Product, shows: Shows): string {
  const member = shows('memberPrice') && memberPrice ? memberPriceText(memberPrice) : ''
  if (!shows('price') || !price) return member
  const isReduced = discountPrice > 0 && discountPrice < price
  const amount = isReduced ? `${formatMoney(discountPrice)}(${regularPriceText(price)})` : formatMoney(price)
  return member ? `${amount}  ${member}` : amount
}

function discountLine({ price, discountPrice }: Product, shows: Shows): string {
  const showsRegular = shows('originalPrice') && price
  if (!shows('discountPrice') || !discountPrice) return showsRegular ? regularPriceText(price) : ''
  const before = showsRegular ? `~~${formatMoney(price)}~~  ` : ''
  return before + formatMoney(discountPrice)
}
