import type { Hono } from 'hono'
import type {
  CanvasTemplate,
  LayoutTemplate,
  StyleTemplate,
  TemplateScene,
  VideoScriptTemplate,
} from '@/templates/catalog/rows'
import { done, localeOf, refuse, type Call, type ServiceEnv } from '../core/answers'
import { currency, oneOf, trimmed } from '../core/checks'
import { readQuery } from '../core/query'
import { canvases } from './canvases'
import { imageStyles, type StyleTemplate as MadeStyle } from './imageStyles'
import { layouts, type Layout } from './layouts'
import { menuStyles } from './menuStyles'
import type { Template } from './records'
import { canvasDocument, filmUrl, sampleUrl, type Viewer } from './samples'
import { videos, type VideoTemplate } from './videos'
import { inFourFields, say } from './words'

const REGION_OF_LANGUAGE = { 'zh-HK': 'hk', 'zh-CN': 'cn', 'en-US': 'na', ar: 'mena' } as const

interface TemplateQuery {
  region: string
  currency?: string
  type: StyleTemplate['type']
  includeStyleKey?: string
}

/** Every list is asked for by region. */
export const offer = { region: oneOf('auto', 'hk', 'cn', 'mena', 'na', 'eu') }

const viewerOf = (c: Call): Viewer => ({ locale: localeOf(c), currency: c.req.query('currency') ?? 'HKD' })

/** The templates of the merchant's region, its own ones first. */
function offered<T extends Template>(
  c: Call,
  templates: readonly T[],
  { region: asked, includeStyleKey: alsoId }: TemplateQuery,
): T[] {
  const region = asked === 'auto' ? REGION_OF_LANGUAGE[localeOf(c)] : asked
  const own = templates.filter(({ regions }) => regions?.includes(region))
  return [
    ...own,
    ...templates.filter(
      ({ id, regions }) => !regions || (id === alsoId && !own.some((one) => one.id === id)),
    ),
  ]
}

const described = ({ name, description }: Template) => ({
  ...inFourFields('name', name),
  ...inFourFields('description', description),
})

const cover = (kind: string, { id, shapes }: Template, shape: 'vertical' | 'horizontal', viewer: Viewer) =>
  shapes.includes(shape) ? sampleUrl(kind, id, shape, viewer) : ''

function styleRow(type: StyleTemplate['type'], template: MadeStyle, viewer: Viewer): StyleTemplate {
  return {
    type,
    styleKey: template.id,
    ...described(template),
    demoVertical: cover(type, template, 'vertical', viewer),
    demoHorizontal: cover(type, template, 'horizontal', viewer),
    orientations: [...template.shapes],
    scenes: [...template.scenes],
    capabilities: { multipleProducts: !template.isForOneProduct, characters: true },
    ...(template.officialCharacterId && {
      officialCharacterId: template.officialCharacterId,
      officialCharacterAvailable: true,
    }),
  }
}

function videoRow(template: VideoTemplate, viewer: Viewer): VideoScriptTemplate {
  const { number, name, seconds, film, shapes, scenes } = template
  const preview = (shape: 'vertical' | 'horizontal') =>
    film && shapes.includes(shape) ? filmUrl(film, shape) : ''
  return {
    id: number,
    isShown: true,
    name: name['zh-HK'],
    ...described(template),
    orientations: [...shapes],
    coverVertical: cover('video', template, 'vertical', viewer),
    coverHorizontal: cover('video', template, 'horizontal', viewer),
    previewVideoVertical: preview('vertical'),
    previewVideoHorizontal: preview('horizontal'),
    durationSeconds: seconds,
    scenes: [...scenes],
    capabilities: { multipleProducts: true, characters: true },
  }
}

function layoutRow(
  { number, code, productCount, shape, slots, sample }: Layout,
  viewer: Viewer,
): LayoutTemplate {
  return {
    id: number,
    type: 'image',
    status: 'active',
    code,
    name: code,
    productCount,
    orientation: shape,
    aspectRatios: shape === 'vertical' ? ['9:16', '3:4'] : ['16:9', '4:3'],
    previewUrl: sample ? sampleUrl('layout', String(number), shape, viewer) : '',
    schema: { slots: [...slots] },
    capabilities: { multipleProducts: productCount > 1, characters: false },
  }
}

function canvasRow(template: (typeof canvases)[number], viewer: Viewer): CanvasTemplate {
  const [orientation = 'vertical'] = template.shapes
  return {
    id: template.number,
    code: template.id,
    orientation,
    coverUrl: sampleUrl('canvas', template.id, orientation, viewer),
    ...described(template),
    revision: 1,
    productSlotCount: template.productSlots,
    scenes: [...template.scenes],
  }
}

const scenes: readonly TemplateScene[] = [
  { key: 'new', ...inFourFields('name', say('新品上市', '新品上市', 'New arrivals', 'وصل حديثًا')) },
  {
    key: 'sale',
    ...inFourFields('name', say('限時優惠', '限时优惠', 'Limited-time offers', 'عروض محدودة')),
  },
  { key: 'menu', ...inFourFields('name', say('餐牌展示', '菜单展示', 'Menu display', 'عرض القائمة')) },
  { key: 'brand', ...inFourFields('name', say('品牌形象', '品牌形象', 'Branding', 'التعريف بالعلامة')) },
  { key: 'festival', ...inFourFields('name', say('節日推廣', '节日营销', 'Seasonal', 'المواسم والأعياد')) },
]

export function templateRoutes(api: Hono<ServiceEnv>): void {
  api.get('/ad-style-templates', (c) => {
    const query = readQuery<TemplateQuery>(
      c,
      { ...offer, type: oneOf('image', 'menu') },
      { currency, includeStyleKey: trimmed(50) },
    )
    const styles = query.type === 'image' ? imageStyles : menuStyles
    return done(
      c,
      offered(c, styles, query).map((style) => styleRow(query.type, style, viewerOf(c))),
    )
  })
  api.get('/video-script-templates', (c) =>
    done(
      c,
      offered(c, videos, readQuery<TemplateQuery>(c, offer, { currency })).map((video) =>
        videoRow(video, viewerOf(c)),
      ),
    ),
  )
  api.get('/ad-templates', (c) => {
    readQuery(c, { ...offer, type: oneOf('image') }, { currency })
    return done(
      c,
      layouts.map((layout) => layoutRow(layout, viewerOf(c))),
    )
  })
  api.get('/ad-templates/:id', (c) => {
    const layout = layouts.find(({ number }) => String(number) === c.req.param('id'))
    return layout ? done(c, layoutRow(layout, viewerOf(c))) : refuse(404, 'notFound')
  })
  api.get('/canvas-templates', (c) =>
    done(
      c,
      offered(c, canvases, readQuery<TemplateQuery>(c, offer, { currency })).map((canvas) =>
        canvasRow(canvas, viewerOf(c)),
      ),
    ),
  )
  api.get('/canvas-templates/:id', (c) => {
    const template = canvases.find(({ number }) => String(number) === c.req.param('id'))
    if (!template) return refuse(404, 'notFound')
    const document = canvasDocument(template, viewerOf(c))
    // Older ones are kept as texts.
    const docJson = template.number % 2 ? document : JSON.stringify(document)
    return done(c, { ...canvasRow(template, viewerOf(c)), docJson })
  })
  api.get('/template-scenes', (c) => done(c, scenes))
}
