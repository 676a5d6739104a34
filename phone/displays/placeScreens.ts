/** Beside the app, where there is room for it. */
export function placeScreens(): void {
  // A second call finds the iframe by its id and adds nothing. The width is looked at only now,
  // not when the window changes.
  if (!matchMedia('(min-width: 1240px)').matches || document.getElementById('phone-displays')) return
  const frame = document.createElement('iframe')
  frame.id = 'phone-displays'
  frame.src = '/phone/displays'
  frame.title = 'Displays nearby'
  frame.style.cssText =
    'position: fixed; inset-block: 12px; inset-inline-end: 12px; width: 272px; height: calc(100% - 24px); border: 0'
  document.body.append(frame)
}
