/*
 * Shared steps for talking with the assistant about an ad. `say` sends a message and returns once
 * the next heading stands, so calls can follow one another without waits between them.
 */
import type { Page } from '@playwright/test'
import { expect, tap } from './shop'

/** The composer of the talk about an ad. */
export const idea = (page: Page) => page.locator('#creator-idea')
export const heading = (page: Page, name: string) => page.getByRole('heading', { name })

/**
 * Presses the buttons in the order given. A name may be just a part of the button's label.
 */
export async function press(page: Page, ...names: string[]) {
  for (const name of names) await tap(page.getByRole('button', { name }))
}

/** Whatever the assistant proposes is agreed to. */
export async function say(page: Page, words: string, next: string) {
  await idea(page).fill(words)
  await idea(page).press('Enter')
  const accept = page.getByRole('button', { name: 'Accept and continue' })
  // Waits for either outcome. `isVisible` below answers at once and would otherwise be asked too
  // early.
  await expect(accept.or(heading(page, next))).toBeVisible()
  // This is the locator's own touch, which needs a context with touch enabled, and not the
  // imported `tap`.
  if (await accept.isVisible()) await accept.tap()
  await expect(heading(page, next)).toBeVisible()
}
