/*
 * Builds one HTML document, with its style and script inline, that mirrors the state kept by
 * showScreens. A changed field is posted to the channel as a name and a value, a pressed button as
 * a call; showScreens carries it out and posts the whole state back, from which the screens and
 * the form are filled again. The names in the form therefore have to match the keys of settings
 * and calls there. The "show" at the end of the script asks for the first state.
 */
import { STREET } from './street'

/**
 * Networks without a password in the list are left out, locked ones included. Comparing by indexOf
 * keeps the first of equal rows: MeiNoodles is there once for each band with the same password, so
 * eight entries become seven rows. The rows are made once, when the module loads.
 */
const passwords = STREET.filter(({ password }) => password)
  .map(
    ({ ssid, password, isHidden }) =>
      `<tr><td><bdi>${ssid}</bdi>${isHidden ? ' (hidden)' : ''}<td>${password}`,
  )
  .filter((row, index, all) => all.indexOf(row) === index)
  .join('')

/** What the displays near the phone show, in a window of its own or beside a wide app. */
export const screensPage = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Displays nearby</title>
<style>
  body { font: 14px/1.45 system-ui, sans-serif; max-width: 22rem; margin: 0 auto; padding: 12px; color: #10131a }
  h1 { font-size: 15px; margin: 0 0 10px }
  .display { background: #0b0d12; color: #fff; border: 5px solid #1b1f29; border-radius: 8px; padding: 12px;
    margin-bottom: 10px; text-align: center }
  .display:not(.linked) { opacity: .72; padding: 6px }
  .display b { display: block; font-size: 17px; overflow-wrap: anywhere }
  .linked b { font-size: 30px; font-variant-numeric: tabular-nums }
  .display small { color: #b5bccb }
  label, button { display: block; margin: 8px 0; font: inherit }
  select { font: inherit; max-width: 100% }
  td { padding: 2px 8px 2px 0 }
</style>
<h1>Displays near the phone</h1>
<div id="screens">Open the app with <code>?phone=android</code>.</div>
<form>
  <label><input type="checkbox" name="on" checked> Bluetooth is on</label>
  <label><input type="checkbox" name="isAllowed" checked> The app may use it</label>
  <label><input type="checkbox" name="isSlow"> Displays are slow</label>
  <label>The next change of Wi-Fi <select name="nextRefusal"><option value="">goes as usual
    <option>wifi_not_found<option>dhcp_failed<option>no_internet<option>cloud_unreachable<option>timeout</select></label>
  <button type="button" name="dropLink">Drop the link</button>
  <button type="button" name="resetDisplays">Displays as at the beginning</button>
</form>
<details><summary>Wi-Fi passwords</summary><table>${passwords}</table></details>
<script>
  const channel = new BroadcastChannel('phone.displays')
  const form = document.forms[0]
  channel.onmessage = ({ data }) => {
    if (!data.screens) return
    document.getElementById('screens').replaceChildren(...data.screens.map(({ isLinked, title, main, note }) => {
      const display = document.createElement('div')
      display.className = isLinked ? 'display linked' : 'display'
      for (const [tag, text] of [['small', title], ['b', main], ['small', note]])
        display.appendChild(document.createElement(tag)).textContent = text
      return display
    }))
    for (const name of ['on', 'isAllowed', 'isSlow']) form[name].checked = data[name]
    form.nextRefusal.value = data.nextRefusal
  }
  form.onchange = ({ target }) =>
    channel.postMessage({ set: target.name, value: target.type === 'checkbox' ? target.checked : target.value })
  for (const button of form.querySelectorAll('button')) button.onclick = () => channel.postMessage({ call: button.name })
  channel.postMessage({ call: 'show' })
</script>
</html>`
