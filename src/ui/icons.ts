// Drawn in a box of 24 units as open strokes, 1.7 wide with round ends; 3 units stay free around most of them.
export const ICON_PATHS = {
  home: '<path d="M4 11l8-7 8 7v7.5a1.5 1.5 0 0 1-1.5 1.5H15v-6H9v6H5.5A1.5 1.5 0 0 1 4 18.5z"/>',
  grid: '<rect x="4" y="4" width="7" height="16" rx="2"/><rect x="14" y="4" width="6" height="7" rx="2"/><rect x="14" y="14" width="6" height="6" rx="2"/>',
  device: '<rect x="3" y="4.5" width="18" height="12" rx="2.5"/><path d="M12 16.5V20M9 20h6"/>',
  monitor: '<rect x="2.5" y="5.5" width="19" height="11" rx="2"/><path d="M9.5 16.5L8 20h8l-1.5-3.5"/>',
  'device-stick':
    '<rect x="9.75" y="2.5" width="4.5" height="3" rx=".8"/><path d="M12 5.5v3M12 18.2v.01"/><rect x="7" y="8.5" width="10" height="13" rx="3"/><rect x="10.25" y="11.7" width="3.5" height="3.5" rx=".8"/>',
  'device-landscape': '<rect x="3" y="5" width="18" height="10.5" rx="2"/><path d="M12 15.5V19M6.5 19h11"/>',
  bluetooth: '<path d="M7 7.5l10 9L12 21V3l5 4.5-10 9"/>',
  'device-portrait': '<rect x="6.75" y="3" width="10.5" height="14.5" rx="2"/><path d="M12 17.5V21M8 21h8"/>',
  user: '<circle cx="12" cy="8" r="4"/><path d="M4.5 20c1-4 4-5.5 7.5-5.5s6.5 1.5 7.5 5.5"/>',
  bell: '<path d="M6 10.5a6 6 0 0 1 12 0c0 3.2.7 4.9 2 6.5H4c1.3-1.6 2-3.3 2-6.5zM10 20.2a2.4 2.4 0 0 0 4 0"/>',
  store:
    '<path d="M4 9.5L5.5 4h13L20 9.5a2.67 2.67 0 0 1-5.33 0 2.67 2.67 0 0 1-5.34 0A2.67 2.67 0 0 1 4 9.5zM5.5 12v8h13v-8M10 20v-4.5h4V20"/>',
  swap: '<path d="M4 8h16M16.5 4.5L20 8l-3.5 3.5M20 16H4M7.5 12.5L4 16l3.5 3.5"/>',
  sparkle:
    '<path d="M10 6l2 5.5 5.5 2-5.5 2L10 21l-2-5.5-5.5-2 5.5-2zM18.5 2.8l.9 2.3 2.3.9-2.3.9-.9 2.3-.9-2.3-2.3-.9 2.3-.9z"/>',
  star4: '<path d="M12 3.2l2.3 6.5 6.5 2.3-6.5 2.3-2.3 6.5-2.3-6.5L3.2 12l6.5-2.3z"/>',
  image:
    '<rect x="3.5" y="4.5" width="17" height="15" rx="3"/><circle cx="8.7" cy="9.5" r="1.6"/><path d="M4.5 18.5l8.5-7 7.5 5.5"/>',
  video: '<rect x="3" y="6" width="12.5" height="12" rx="3"/><path d="M15.5 10.8l5.5-3v8.4l-5.5-3"/>',
  play: '<path d="M7 5.3v13.4a1 1 0 0 0 1.5.85l11-6.7a1 1 0 0 0 0-1.7l-11-6.7A1 1 0 0 0 7 5.3z"/>',
  pause:
    '<rect x="6" y="5" width="4" height="14" rx="1.3"/><rect x="14" y="5" width="4" height="14" rx="1.3"/>',
  'skip-prev':
    '<path d="M18.5 6.3v11.4a.9.9 0 0 1-1.4.75l-8.3-5.7a.9.9 0 0 1 0-1.5l8.3-5.7a.9.9 0 0 1 1.4.75zM5.5 5.5v13"/>',
  'skip-next':
    '<path d="M5.5 6.3v11.4a.9.9 0 0 0 1.4.75l8.3-5.7a.9.9 0 0 0 0-1.5L6.9 5.55a.9.9 0 0 0-1.4.75zM18.5 5.5v13"/>',
  volume: '<path d="M3.5 9.5H7L12 5v14l-5-4.5H3.5zM15.5 9a4.3 4.3 0 0 1 0 6M18.2 6a8.5 8.5 0 0 1 0 12"/>',
  'volume-off': '<path d="M3.5 9.5H7L12 5v14l-5-4.5H3.5zM16 9.5l5 5M21 9.5l-5 5"/>',
  search: '<circle cx="10.75" cy="10.75" r="6.75"/><path d="M20 20l-4.4-4.4"/>',
  filter: '<path d="M4 5h16l-6 7.2V19l-4-2v-4.8z"/>',
  close: '<path d="M6 6l12 12M18 6L6 18"/>',
  plus: '<path d="M12 5v14M5 12h14"/>',
  minus: '<path d="M5 12h14"/>',
  check: '<path d="M5 12.5l4.5 4.5L19 7.5"/>',
  'chevron-right': '<path d="M9.5 6l6 6-6 6"/>',
  'chevron-left': '<path d="M14.5 6l-6 6 6 6"/>',
  'chevron-down': '<path d="M6 9.5l6 6 6-6"/>',
  'chevron-up': '<path d="M6 14.5l6-6 6 6"/>',
  'arrow-right': '<path d="M5 12h14M13 6l6 6-6 6"/>',
  'arrow-up': '<path d="M12 19V5M6 11l6-6 6 6"/>',
  'arrow-up-right': '<path d="M6.5 17.5l11-11M9 6.5h8.5V15"/>',
  'creation-records':
    '<rect x="3.5" y="4.5" width="17" height="15" rx="3"/><path d="M9.5 4.5v15M13.5 9.5H17M13.5 13.5H17"/>',
  'video-file':
    '<path d="M13.5 3.5h-6A2.5 2.5 0 0 0 5 6v12a2.5 2.5 0 0 0 2.5 2.5h9A2.5 2.5 0 0 0 19 18V9zM13.5 3.5V9H19M10.3 12.3v4.9l4-2.45z"/>',
  settings:
    '<path d="M9.86 5.76L10.21 3.18A9 9 0 0 1 13.79 3.18L14.14 5.76A6.6 6.6 0 0 1 16.34 7.03L18.74 6.04A9 9 0 0 1 20.53 9.14L18.48 10.73A6.6 6.6 0 0 1 18.48 13.27L20.53 14.86A9 9 0 0 1 18.74 17.96L16.34 16.97A6.6 6.6 0 0 1 14.14 18.24L13.79 20.82A9 9 0 0 1 10.21 20.82L9.86 18.24A6.6 6.6 0 0 1 7.66 16.97L5.26 17.96A9 9 0 0 1 3.47 14.86L5.52 13.27A6.6 6.6 0 0 1 5.52 10.73L3.47 9.14A9 9 0 0 1 5.26 6.04L7.66 7.03A6.6 6.6 0 0 1 9.86 5.76z"/><circle cx="12" cy="12" r="2.8"/>',
  eye: '<path d="M2.5 12S6 5.5 12 5.5 21.5 12 21.5 12 18 18.5 12 18.5 2.5 12 2.5 12z"/><circle cx="12" cy="12" r="2.8"/>',
  more: '<g fill="currentColor" stroke="none"><circle cx="5.5" cy="12" r="1.6"/><circle cx="12" cy="12" r="1.6"/><circle cx="18.5" cy="12" r="1.6"/></g>',
  heart:
    '<path d="M12 20S3.5 15.3 3.5 9.3A4.7 4.7 0 0 1 12 6.5a4.7 4.7 0 0 1 8.5 2.8C20.5 15.3 12 20 12 20z"/>',
  scan: '<path d="M3.5 8V6A2.5 2.5 0 0 1 6 3.5h2M16 3.5h2A2.5 2.5 0 0 1 20.5 6v2M20.5 16v2a2.5 2.5 0 0 1-2.5 2.5h-2M8 20.5H6A2.5 2.5 0 0 1 3.5 18v-2"/><rect x="7.8" y="7.8" width="2.6" height="2.6" rx=".4"/><rect x="13.6" y="7.8" width="2.6" height="2.6" rx=".4"/><rect x="7.8" y="13.6" width="2.6" height="2.6" rx=".4"/><rect x="13.6" y="13.6" width="2.6" height="2.6" rx=".4"/>',
  mic: '<rect x="9" y="3" width="6" height="11.5" rx="3"/><path d="M5.5 11.5a6.5 6.5 0 0 0 13 0M12 18v3"/>',
  keyboard:
    '<rect x="2.5" y="6" width="19" height="12" rx="2.5"/><path d="M6.5 10v.01M10.2 10v.01M13.8 10v.01M17.5 10v.01M8.5 14h7"/>',
  edit: '<path d="M4 20l1-4.5L15.8 4.7a2.12 2.12 0 0 1 3 0l.5.5a2.12 2.12 0 0 1 0 3L8.5 19zM13.5 7l3.5 3.5"/>',
  trash:
    '<path d="M4.5 6.5h15M9 6.5V5a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 15 5v1.5M6.2 6.5l.8 11.7a2.5 2.5 0 0 0 2.5 2.3h5a2.5 2.5 0 0 0 2.5-2.3l.8-11.7M10.2 10.5v6M13.8 10.5v6"/>',
  camera:
    '<path d="M8 7l1.2-2.1a1.8 1.8 0 0 1 1.6-.9h2.4a1.8 1.8 0 0 1 1.6.9L16 7h2a2.5 2.5 0 0 1 2.5 2.5v8A2.5 2.5 0 0 1 18 20H6a2.5 2.5 0 0 1-2.5-2.5v-8A2.5 2.5 0 0 1 6 7z"/><circle cx="12" cy="13.2" r="3.3"/>',
  clock: '<circle cx="12" cy="12" r="8.5"/><path d="M12 7.5V12l3 2"/>',
  calendar:
    '<rect x="4" y="5.5" width="16" height="14.5" rx="2.5"/><path d="M4 10h16M8.5 3.5v4M15.5 3.5v4"/>',
  'store-front': '<path d="M4.5 4h15l1 5.5h-17zM5 9.5V20h14V9.5M12.5 20v-6.5H16V20"/>',
  chain: '<path d="M10 7.5H7.5a4.5 4.5 0 0 0 0 9H10M14 7.5h2.5a4.5 4.5 0 0 1 0 9H14M8.5 12h7"/>',
  'chain-step':
    '<rect x="2.75" y="8" width="11" height="8" rx="4"/><rect x="10.25" y="8" width="11" height="8" rx="4"/>',
  'play-step': '<path d="M8.5 5.5v13l8-6.5z"/>',
  book: '<path d="M12 6.5C10.3 5 7.5 4.5 3.5 4.5V18c4 0 6.8.5 8.5 2 1.7-1.5 4.5-2 8.5-2V4.5c-4 0-6.8.5-8.5 2zM12 6.5V20"/>',
  doc: '<path d="M13.5 3.5h-6A2.5 2.5 0 0 0 5 6v12a2.5 2.5 0 0 0 2.5 2.5h9A2.5 2.5 0 0 0 19 18V9zM13.5 3.5V9H19M8.7 13h6.6M8.7 16.5h4"/>',
  upload: '<path d="M12 16V4.5M7 9.5l5-5 5 5M5 20h14"/>',
  download: '<path d="M12 4v11.5M7 10.5l5 5 5-5M5 20h14"/>',
  refresh:
    '<path d="M4.5 10.5a7.7 7.7 0 0 1 13.7-3L20 9.5M20 4.5v5h-5M19.5 13.5a7.7 7.7 0 0 1-13.7 3L4 14.5M4 19.5v-5h5"/>',
  info: '<circle cx="12" cy="12" r="8.5"/><path d="M12 11.3v5M12 7.8v.01"/>',
  alert:
    '<path d="M10.4 4.7L3.2 17.3A1.8 1.8 0 0 0 4.8 20h14.4a1.8 1.8 0 0 0 1.6-2.7L13.6 4.7a1.85 1.85 0 0 0-3.2 0zM12 9.5v4M12 16.7v.01"/>',
  lock: '<rect x="4.5" y="10.5" width="15" height="10" rx="2.5"/><path d="M8 10.5v-3a4 4 0 0 1 8 0v3M12 14.5v2"/>',
  shield:
    '<path d="M12 3.2l7.5 2.8v5.5c0 4.5-3 7.7-7.5 9.3-4.5-1.6-7.5-4.8-7.5-9.3V6zM8.7 12l2.4 2.4 4.2-4.4"/>',
  globe:
    '<circle cx="12" cy="12" r="8.5"/><path d="M3.5 12h17M12 3.5c2.4 2.4 3.6 5.2 3.6 8.5s-1.2 6.1-3.6 8.5c-2.4-2.4-3.6-5.2-3.6-8.5S9.6 5.9 12 3.5z"/>',
  help: '<circle cx="12" cy="12" r="8.5"/><path d="M9.5 9.7a2.5 2.5 0 1 1 3.8 2.1c-.9.5-1.3 1-1.3 1.9M12 16.7v.01"/>',
  headset:
    '<path d="M4 14.5V12a8 8 0 0 1 16 0v5a3 3 0 0 1-3 3h-3.5M4 13.5h1.8a1.7 1.7 0 0 1 1.7 1.7v1.6a1.7 1.7 0 0 1-1.7 1.7h-.3A1.5 1.5 0 0 1 4 17zM20 13.5h-1.8a1.7 1.7 0 0 0-1.7 1.7v1.6a1.7 1.7 0 0 0 1.7 1.7H20"/>',
  logout: '<path d="M11 20H6.5A2.5 2.5 0 0 1 4 17.5v-11A2.5 2.5 0 0 1 6.5 4H11M10 12h10.5M16.5 8l4 4-4 4"/>',
  wallet:
    '<rect x="3.5" y="7" width="17" height="13" rx="2.5"/><path d="M5 7l10.6-3.2A1.5 1.5 0 0 1 17.5 5.2V7M20.5 11.5h-4a2 2 0 0 0 0 4h4"/>',
  crown: '<path d="M3.5 7.5l4.5 4 4-6.5 4 6.5 4.5-4-1.7 9H5.2zM5.5 20h13"/>',
  megaphone:
    '<path d="M4 9.7v3.6a1.5 1.5 0 0 0 1.5 1.5H8.5l9.5 4V4.2l-9.5 4h-3A1.5 1.5 0 0 0 4 9.7zM7.5 15l1.2 5h2.6l-.8-4M21 9.8v3.4"/>',
  star: '<path d="M12 3.6l2.6 5.6 6.1.7-4.5 4.2 1.2 6L12 17.1l-5.4 3 1.2-6L3.3 9.9l6.1-.7z"/>',
  receipt:
    '<path d="M5.5 3.5h13v17l-2.17-1.6-2.17 1.6L12 18.9l-2.17 1.6-2.16-1.6-2.17 1.6zM9 8.5h6M9 12.5h6"/>',
  tag: '<path d="M12.5 4H18a2 2 0 0 1 2 2v5.5l-8.2 8.2a2 2 0 0 1-2.8 0L4.3 15a2 2 0 0 1 0-2.8zM15.8 8.2v.01"/>',
  box: '<path d="M12 3.5l8 4.2v8.6l-8 4.2-8-4.2V7.7zM4 7.7l8 4.3 8-4.3M12 12v8.5M8 5.6l8 4.2"/>',
  link: '<path d="M10 14l4-4M11 7l2-2a4.24 4.24 0 0 1 6 6l-2 2M13 17l-2 2a4.24 4.24 0 0 1-6-6l2-2"/>',
  send: '<path d="M20.5 3.5L3.5 9.5l7 4 4 7zM20.5 3.5l-10 10"/>',
  flag: '<path d="M5.5 21V4.5c4.3-2.3 8.7 2.3 13 0v9.5c-4.3 2.3-8.7-2.3-13 0"/>',
  share:
    '<circle cx="17.5" cy="5.8" r="2.6"/><circle cx="6.2" cy="12" r="2.6"/><circle cx="17.5" cy="18.2" r="2.6"/><path d="M8.5 10.7l6.7-3.6M8.5 13.3l6.7 3.6"/>',
  history: '<path d="M4 12.5A8.3 8.3 0 1 0 6.3 6.2L3.8 8.7M3.8 4v4.7h4.7M12 7.8V12l3 2"/>',
  chat: '<path d="M6.5 4.5h11a3 3 0 0 1 3 3v6.5a3 3 0 0 1-3 3H11L6 20.5V17a2.5 2.5 0 0 1-2.5-2.5v-7a3 3 0 0 1 3-3zM8.5 9h7M8.5 12.5h4"/>',
  'chat-new':
    '<path d="M6.5 4.5h11a3 3 0 0 1 3 3v6.5a3 3 0 0 1-3 3H11L6 20.5V17a2.5 2.5 0 0 1-2.5-2.5v-7a3 3 0 0 1 3-3zM12 7.8v6M9 10.8h6"/>',
  wifi: '<path d="M2.8 9.3a13.5 13.5 0 0 1 18.4 0M6 12.9a8.7 8.7 0 0 1 12 0M9.2 16.3a4 4 0 0 1 5.6 0M12 19.5v.01"/>',
  'wifi-off':
    '<path d="M2.8 9.3a13.5 13.5 0 0 1 2.6-1.9M10.8 5.8a13.5 13.5 0 0 1 10.4 3.5M6 12.9a8.7 8.7 0 0 1 3-2M15.3 11a8.7 8.7 0 0 1 2.7 1.9M9.2 16.3a4 4 0 0 1 2.8-1.2M12 19.5v.01M4.5 4.5l15 15"/>',
  'eye-off':
    '<path d="M10.3 5.7c.5-.1 1.1-.2 1.7-.2 6 0 9.5 6.5 9.5 6.5s-.8 1.5-2.3 3M5.3 8.4C3.4 10.1 2.5 12 2.5 12S6 18.5 12 18.5c1 0 2-.2 2.9-.5M9.4 12.9a2.8 2.8 0 0 0 1.8 1.8M4.5 4.5l15 15"/>',
  loader: '<path d="M12 3.5a8.5 8.5 0 1 0 8.5 8.5"/>',
  cloud: '<path d="M7 18.5a4.5 4.5 0 0 1-.5-8.97 6 6 0 0 1 11.5.97 4 4 0 0 1-.5 8z"/>',
  power: '<path d="M12 3.5V11M7.2 6.3a8 8 0 1 0 9.6 0"/>',
  layers: '<path d="M12 3.5l8.5 4.5L12 12.5 3.5 8zM3.5 12l8.5 4.5 8.5-4.5M3.5 16l8.5 4.5 8.5-4.5"/>',
  orientation:
    '<rect x="3" y="4" width="7" height="16" rx="2"/><rect x="13" y="14" width="8" height="6" rx="2"/><path d="M13.5 4.5h.5a4 4 0 0 1 4 4v2M15.7 8.3l2.3 2.3 2.3-2.3"/>',
  undo: '<path d="M8.5 5L4 9.5 8.5 14M4 9.5h10a5 5 0 0 1 0 10h-3"/>',
  redo: '<path d="M15.5 5L20 9.5 15.5 14M20 9.5H10a5 5 0 0 0 0 10h3"/>',
  type: '<path d="M5 7.5V5h14v2.5M12 5v14M9 19h6"/>',
  crop: '<path d="M7 3v12a2 2 0 0 0 2 2h12M3 7h12a2 2 0 0 1 2 2v12"/>',
  palette:
    '<path d="M12 3.5a8.5 8.5 0 0 0 0 17c1.7 0 2.4-1.2 1.8-2.6-.7-1.7.3-3.2 2-3.2h2.2a2.5 2.5 0 0 0 2.5-2.7A8.5 8.5 0 0 0 12 3.5z"/><g fill="currentColor" stroke="none"><circle cx="7.8" cy="11.8" r="1.3"/><circle cx="10.5" cy="7.8" r="1.3"/><circle cx="15.3" cy="8.5" r="1.3"/></g>',
  copy: '<rect x="8.5" y="8.5" width="12" height="12" rx="2.5"/><path d="M15.5 8.5V6A2.5 2.5 0 0 0 13 3.5H6A2.5 2.5 0 0 0 3.5 6v7A2.5 2.5 0 0 0 6 15.5h2.5"/>',
  sliders:
    '<path d="M4 7.5h7.5M16.5 7.5H20M4 16.5h3.5M12.5 16.5H20"/><circle cx="14" cy="7.5" r="2.5"/><circle cx="10" cy="16.5" r="2.5"/>',
  save: '<path d="M6.5 4H15l5 5v8.5a2.5 2.5 0 0 1-2.5 2.5h-11A2.5 2.5 0 0 1 4 17.5v-11A2.5 2.5 0 0 1 6.5 4zM8 20v-6h8v6M8.5 4v4H13"/>',
  grip: '<g fill="currentColor" stroke="none"><circle cx="9" cy="6" r="1.5"/><circle cx="15" cy="6" r="1.5"/><circle cx="9" cy="12" r="1.5"/><circle cx="15" cy="12" r="1.5"/><circle cx="9" cy="18" r="1.5"/><circle cx="15" cy="18" r="1.5"/></g>',
  'bg-image':
    '<rect x="3.5" y="4.5" width="17" height="15" rx="3"/><circle cx="15.5" cy="9" r="1.6"/><path d="M3.5 15.5c2.5-3.5 5-3.5 7.5 0s5 2.5 9.5-.5"/>',
  'plus-circle': '<circle cx="12" cy="12" r="8.5"/><path d="M12 8v8M8 12h8"/>',
} as const satisfies Record<string, string>

/**
 * Follows from the drawings, so a new entry above becomes a valid name by itself. This works
 * because `satisfies` checks that the values are strings without widening the keys; with a plain
 * `Record<string, string>` annotation any string would pass as a name. The set below is built from
 * this type, so renaming or removing a drawing, say `flag`, makes its old entry there a type error
 * instead of leaving it behind unnoticed. The set itself is typed for plain strings, so it can be
 * asked about any name and answers false for one it does not hold.
 */
export type IconName = keyof typeof ICON_PATHS

/** Drawings that point along the reading direction; they turn round in a right-to-left page. */
export const RTL_FLIP_ICONS: ReadonlySet<string> = new Set<IconName>([
  'chevron-left',
  'chevron-right',
  'arrow-right',
  'arrow-up-right',
  'logout',
  'undo',
  'redo',
  'send',
  'creation-records',
  'chat',
  'chat-new',
  'flag',
  'help',
])
