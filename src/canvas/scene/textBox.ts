import { TEXT_MAX_CHARS, type CanvasTextLayer } from '@/ads/canvas/canvasDoc'
import { t } from '@/core/messages/catalog'
import type { SceneEvents } from './canvasScene'
import { placeText } from './layerNodes'
import type { View } from './view'

type TextBoxEvents = Pick<SceneEvents, 'typed' | 'textLeft'>

export interface TextBox {
  readonly text: string
  /** Follows the canvas. */
  place(view: View): void
  remove(): void
}

/** The field that lies over a text of the canvas while that is typed over, and looks like it. */
export function openTextBox(host: HTMLElement, layer: CanvasTextLayer, events: TextBoxEvents): TextBox {
  const field = document.createElement('textarea')
  const leaving = new AbortController()
  const { signal } = leaving
  field.value = layer.text
  field.setAttribute('aria-label', t('canvasEd.panelText'))
  Object.assign(field.style, {
    position: 'absolute',
    top: '0',
    left: '0',
    boxSizing: 'border-box',
    padding: '0 4px',
    border: '0',
    outline: 'dashed #2563eb',
    background: 'none',
    color: layer.fill,
    caretColor: layer.fill,
    // The outer half of a line twice as wide.
    webkitTextStroke: layer.stroke ? `${2 * (layer.strokeWidth ?? 0)}px ${layer.stroke}` : '',
    paintOrder: 'stroke fill',
    textShadow: layer.shadowColor ? `0 4px ${layer.shadowBlur ?? 8}px ${layer.shadowColor}` : '',
    textAlign: layer.align,
    opacity: String(layer.opacity),
    overflow: 'hidden',
    resize: 'none',
    whiteSpace: 'pre-wrap',
    overflowWrap: 'anywhere',
    unicodeBidi: 'plaintext',
    transformOrigin: '0 0',
  })

  function fit(): void {
    const { font, lineHeight, height } = placeText({ ...layer, text: field.value })
    field.style.font = font
    field.style.lineHeight = `${lineHeight}px`
    field.style.height = `${Math.max(layer.height, height)}px`
  }

  function type(event: Event): void {
    // What is being composed isn't chosen yet: cutting it would break off the input of Chinese.
    if ((event as InputEvent).isComposing) return fit()
    const characters = [...field.value]
    if (characters.length > TEXT_MAX_CHARS) field.value = characters.slice(0, TEXT_MAX_CHARS).join('')
    fit()
    events.typed()
  }

  field.addEventListener('input', type, { signal })
  field.addEventListener('compositionend', type, { signal })
  // The browser scrolls to a line before that has been given room.
  field.addEventListener('scroll', () => void (field.scrollTop = 0), { signal })
  field.addEventListener('blur', events.textLeft, { signal })
  field.addEventListener(
    'keydown',
    (event) => {
      if (event.key !== 'Escape' || event.isComposing) return
      event.stopPropagation()
      events.textLeft()
    },
    { signal },
  )

  field.style.width = `${layer.width}px`
  fit()
  host.append(field)
  field.focus({ preventScroll: true })
  field.setSelectionRange(field.value.length, field.value.length)

  return {
    get text() {
      return field.value
    },
    place({ scale, x, y }) {
      const left = x + layer.x * scale
      const top = y + layer.y * scale
      field.style.transform = `translate(${left}px, ${top}px) rotate(${layer.rotation}deg) scale(${scale})`
      field.style.outlineWidth = `${2 / scale}px`
    },
    remove() {
      leaving.abort()
      // Safari tells nobody that a field has lost the focus when it is only taken away.
      field.blur()
      field.remove()
    },
  }
}
