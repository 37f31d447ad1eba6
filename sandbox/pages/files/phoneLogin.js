/** Runs `take` after a login by phone number, and shows its result. */
export function offerAfterLogin(form, status, take) {
  const [cellphone, smsCode] = form.querySelectorAll('input');
  const button = form.querySelector('button');
  form.addEventListener('submit', async (event) => {
    event.preventDefault();
    button.disabled = true;
    try {
      status.textContent = await take({ cellphone: cellphone.value, smsCode: smsCode.value });
      form.hidden = true;
    } catch ({ message }) {
      status.textContent = message;
      button.disabled = false;
    }
  });
}
