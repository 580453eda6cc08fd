// The trial gateway's checkout, which runs in the payer's browser: for the web, and as the phone's component.
;(() => {
  // The browser gives currentScript only while the script first runs, so the address is worked out
  // now and not on a click. From /trialGateway/checkout.js it becomes /trialGateway/pay on the
  // same server, wherever the page itself lives.
  const payAddress = new URL('pay', document.currentScript.src)

  // Strings are appended as text, so a name with angle brackets shows as it was typed.
  const element = (tag, style, ...content) => {
    const made = document.createElement(tag)
    made.style.cssText = style
    made.append(...content)
    return made
  }

  /** Resolves to how the payer let it end, and to the id of the payment. */
  const checkout = ({ key, amount, name, description, notes }) =>
    new Promise(resolve => {
      const problem = element('p', 'color:#b91c1c')
      // Disabling a fieldset disables the buttons in it together, which end relies on.
      const buttons = element('fieldset', 'display:flex;gap:.5rem;margin-top:1rem')
      const dialog = element(
        'dialog',
        'margin:auto;width:min(22rem,92vw);padding:1.5rem;border:.375rem solid #f59e0b;border-radius:1rem;color:#1c1917;background:#fff',
        element('h2', 'font-size:1.25rem;font-weight:600', 'Trial gateway'),
        element('p', 'margin-bottom:1rem', 'This is a trial. No money moves: choose how the payment ends.'),
        element('p', '', name),
        element('p', '', description),
        element('p', 'font-size:1.75rem;font-weight:600', `₹ ${(amount / 100).toFixed(2)}`),
        problem,
        buttons,
      )
      const leave = ending => {
        dialog.remove()
        resolve(ending)
      }
      // The buttons stay off while the request runs, so that a second click can't enter a second
      // payment.
      async function end(state) {
        buttons.disabled = true
        const body = new URLSearchParams({ key, ref: notes.ref, paise: amount, state })
        // A broken connection gives undefined and is then handled like a refusal by the server.
        const answer = await fetch(payAddress, { method: 'POST', body }).catch(() => undefined)
        if (answer?.ok) return leave({ state, id: await answer.text() })
        // Cancelling closes the dialog even without an answer, and then there is no id. For the
        // other two endings it stays open for another try.
        if (state === 'cancelled') return leave({ state })
        problem.textContent = 'The gateway could not be reached.'
        buttons.disabled = false
      }
      for (const [state, label] of Object.entries({ paid: 'Pay', failed: 'Fail', cancelled: 'Cancel' })) {
        const strong = state === 'paid' ? 'color:#fff;background:#1c1917' : ''
        const button = element('button', `flex:1;height:2.75rem;border:1px solid;border-radius:.5rem;${strong}`, label)
        button.onclick = () => end(state)
        buttons.append(button)
      }
      dialog.ariaLabel = 'Trial gateway'
      dialog.oncancel = event => {
        // Escape would close the dialog and leave the promise waiting for good, so it is turned
        // into a cancellation, or ignored while a request is running.
        event.preventDefault()
        if (!buttons.disabled) void end('cancelled')
      }
      document.body.append(dialog)
      dialog.showModal()
    })

  const errors = {
    failed: { code: 2, description: 'The payment failed at the gateway.' },
    cancelled: { code: 0, description: 'The payment was cancelled.' },
  }

  globalThis.Razorpay = class {
    #listeners = {}
    constructor(options) {
      this.options = options
    }
    on(event, listen) {
      // One listener is kept for an event; a later one replaces it.
      this.#listeners[event] = listen
    }
    async open() {
      const { state, id } = await checkout(this.options)
      // Returning here keeps ondismiss for payments that didn't go through. A failed one calls its
      // listener first and then ondismiss too.
      if (state === 'paid') return this.options.handler({ razorpay_payment_id: id })
      if (state === 'failed') this.#listeners['payment.failed']?.({ error: errors.failed })
      this.options.modal?.ondismiss?.()
    }
  }

  // A RazorpayCheckout that is already there is kept, while Razorpay above is replaced. Here every
  // ending but paid goes to fail, with its code.
  globalThis.RazorpayCheckout ??= {
    async open(options, succeed, fail) {
      const { state, id } = await checkout(options)
      if (state === 'paid') succeed(id)
      else fail(errors[state])
    },
  }
})()
