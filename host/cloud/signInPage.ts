/** Wraps the content in a page and answers it to the browser. */
export const toPage = (body: string, title = 'Sign in') =>
  new Response(
    `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width, initial-scale=1" />
  <title>${title}</title>
  <style>
    body { display: grid; min-height: 100vh; margin: 0; place-items: center; font: 16px/1.4 Roboto, sans-serif; }
    form { display: grid; gap: 16px; box-sizing: border-box; width: 100%; max-width: 360px; padding: 24px; }
    h1 { margin: 0; font-size: 24px; }
    label { display: grid; gap: 4px; }
    input, button { box-sizing: border-box; width: 100%; padding: 12px; border-radius: 4px; font: inherit; }
    input { border: 1px solid #767676; }
    button { border: 0; color: #fff; background: #0d3b66; }
    [role=alert] { margin: 0; color: #b71c1c; }
  </style>
  ${body}
</html>`,
    { headers: { 'Content-Type': 'text/html; charset=utf-8' } },
  );

export const formFor = (email: string, problem = '') => `
  <form method="post">
    <h1>Sign in</h1>
    ${problem && `<p role="alert">${problem}</p>`}
    <label>E-mail <input name="email" type="email" required autocomplete="username" value="${plain(email)}" /></label>
    <label>Password <input name="password" type="password" required autofocus autocomplete="current-password" /></label>
    <button>Sign in</button>
  </form>`;

export const plain = (text: string) => text.replace(/[&<>"]/g, letter => `&#${letter.charCodeAt(0)};`);
