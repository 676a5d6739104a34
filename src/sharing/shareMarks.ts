import type { SharePlatform } from './platforms'

/** The circle by which a platform is known: a word, or a drawing in a box of 24 units. */
export type ShareMark = { background: string; color: string } & ({ text: string } | { svg: string })

export const SHARE_MARKS: Readonly<Record<SharePlatform, ShareMark>> = {
  red: { background: '#e6193a', color: '#fff', text: '小红书' },
  facebook: {
    background: '#0866ff',
    color: '#fff',
    svg: '<path d="M16.6 4.9h-1.2c-2 0-3.1 1.2-3.1 3.2V21M8.6 12h7.4" stroke-width="3.2"/>',
  },
  x: {
    background: '#000',
    color: '#fff',
    svg: '<path d="M4 4h4l12 16h-4zM20 4l-7.2 8.2M10.6 13.4L4 20" stroke-width="1.6" stroke-linecap="round"/>',
  },
  youtube: {
    background: '#fff1f2',
    color: '#f03',
    svg: '<rect x="2.5" y="5.5" width="19" height="13" rx="4" fill="currentColor" stroke="none"/><path d="M10.2 9.3v5.4l4.7-2.7z" fill="#fff" stroke="none"/>',
  },
}
