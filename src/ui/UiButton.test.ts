/*
 * Checks which states of UiButton let a press through, and that a button swapped into an existing
 * footer has an arrival time of its own.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { arrivalOf, noteArrival } from './gestures/arrivals'
import UiButton from './UiButton.vue'

it.each([
  [{}, 1, false],
  [{ loading: true }, 0, true],
  [{ disabled: true }, 0, false],
  [{ unready: true }, 1, false],
  [{ unready: true, disabled: true }, 0, false],
  [{ 'aria-disabled': 'true' }, 0, true],
])('with %o a press counts %d times', (props, presses, prevented) => {
  const button = mount(UiButton, { props, attachTo: document.body })
  // Unless the event is cancelable, preventDefault has no effect and defaultPrevented stays false.
  const event = new MouseEvent('click', { cancelable: true })
  // Dispatched by hand, since trigger() of the test utils does nothing on a disabled element.
  button.element.dispatchEvent(event)
  expect(button.emitted('click') ?? []).toHaveLength(presses)
  expect(event.defaultPrevented).toBe(prevented)
})

it('is newer than the footer that it comes into', async () => {
  const footer = mount({
    components: { UiButton },
    props: { isDone: Boolean },
    template: '<footer><UiButton v-if="isDone">Done</UiButton><UiButton v-else>Send</UiButton></footer>',
  })
  noteArrival(footer.element)
  await new Promise(requestAnimationFrame)
  // Lies between the footer's arrival and the swap, so a later time cannot be the footer's.
  const before = performance.now()
  await footer.setProps({ isDone: true })
  expect(arrivalOf(footer.get('button').element)).toBeGreaterThan(before)
})
