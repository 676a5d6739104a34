let holders = 0

/** Keeps the app below a covering layer out of reach until every holder has let go. Call the result to let go. */
export function holdInert(): () => void {
  const app = document.getElementById('app')
  holders++
  app?.toggleAttribute('inert', true)
  let held = true
  return () => {
    if (!held) return
    held = false
    holders--
    app?.toggleAttribute('inert', holders > 0)
  }
}

/** Whether the start picture, a sheet or a dialog stands over the app. */
export function isCovered(): boolean {
  return document.getElementById('app')?.hasAttribute('inert') ?? false
}
