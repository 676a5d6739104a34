/** A plain page for trying the app by hand: the clock, the switches and the codes "sent" by e-mail. */
export const controlPage = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Sovella's service</title>
<style>
  body { font: 15px/1.5 system-ui, sans-serif; max-width: 40rem; margin: 2rem auto; padding: 0 1rem }
  form { display: flex; flex-wrap: wrap; gap: .5rem; margin: .75rem 0 }
  input, select, button { font: inherit; padding: .35rem .6rem }
  pre { background: #f3f5f9; padding: 1rem; overflow: auto }
</style>
<h1>Sovella's service</h1>
<form data-to="clock"><label>Clock forward by <input name="forward" type="number" value="60" min="0"> seconds</label>
  <button>Go</button></form>
<form data-to="displays"><label>Display <input name="id" type="number" value="21" min="1"></label>
  <select name="online" aria-label="Connection"><option value="">goes off line<option value="true">is back</select>
  <button>Go</button></form>
<form data-to="switches">
  <select name="method"><option>*<option>GET<option>POST<option>PUT<option>DELETE</select>
  <input name="path" value="/stores" aria-label="Path">
  <select name="answer"><option>fail<option>hang<option>late<option>unanswered<option>404<option>off</select>
  <button>Switch</button></form>
<form data-to="reset"><button>Start again from the seed</button></form>
<p><a href="/phone/displays" target="_blank">Displays near the phone</a>, their screens and their Wi-Fi</p>
<h2>Now</h2><pre id="status"></pre>
<h2>Codes sent by e-mail</h2><pre id="codes"></pre>
<script>
  const show = async () => {
    for (const name of ['status', 'codes']) {
      const { data } = await (await fetch('/service/' + name)).json()
      document.getElementById(name).textContent = JSON.stringify(data, null, 2)
    }
  }
  for (const form of document.forms) form.onsubmit = async (event) => {
    event.preventDefault()
    const body = Object.fromEntries(new FormData(form))
    if (body.forward) body.forward = Number(body.forward)
    if (body.id) Object.assign(body, { id: Number(body.id), online: body.online === 'true' })
    await fetch('/service/' + form.dataset.to, { method: 'POST', body: JSON.stringify(body) })
    show()
  }
  show()
</script>
</html>`
