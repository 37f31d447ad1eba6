/*
 * Opens web pages inside the app's iframe and checks what they may do there: the agreement, a
 * campaign of the app's own and pages of a foreign host. Foreign pages are served by a route whose
 * body is the source of a function further down, so that code runs in the iframe and reports
 * through its own text. The app answers messages of embedded pages over a port, and the journeys
 * compare those answers or watch the iframe disappear.
 */
import { expect, test } from './journey.ts';
import { logIn, member } from './steps.ts';

test.use({ expectedErrors: /ERR_INTERNET_DISCONNECTED/ });

const interactionPage = (url: string) => `/interaction_webview?pageUrl=${encodeURIComponent(url)}`;

test('a new user reads the agreement before the log-in', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: '《用户协议》' }).click();
  const agreement = page.frameLocator('iframe');
  await expect(agreement.getByRole('heading', { name: '用户协议' })).toBeVisible();
  await page.getByRole('button', { name: '返回' }).click();
  await expect(page.getByText('温馨提示')).toBeVisible();
});

test('a web page of a campaign knows the person, and its poster can be shared and saved', async ({
  page,
  sandbox,
}) => {
  await logIn(page, member);
  await page.getByRole('button', { name: '横幅 1' }).click();
  // The title is needed because WeChat opens a second iframe beside the campaign, and a bare
  // iframe locator would then match both.
  const campaign = page.frameLocator('iframe[title="互动网页"]');
  const weChat = page.frameLocator('iframe[title="微信"]');
  await expect(campaign.getByText('林小满')).toBeVisible();

  await campaign.getByRole('button', { name: '躺在帐篷里数星星' }).click();
  await campaign.getByRole('button', { name: '许下愿望' }).click();
  await expect(campaign.getByText(/^你和 \d+ 位伙伴/)).toBeVisible();

  // The wait starts before the tap, as a download that begins earlier would go unnoticed.
  const download = page.waitForEvent('download');
  await campaign.getByRole('button', { name: '保存海报' }).click();
  expect((await download).suggestedFilename()).toMatch(/\.png$/);
  await expect(page.getByText('已保存到相册')).toBeVisible();

  await campaign.getByRole('button', { name: '发到朋友圈' }).click();
  // The natural width of an image is 0 until it has loaded, so this also waits for the poster.
  await expect(weChat.locator('img')).toHaveJSProperty('naturalWidth', 750);
  await weChat.getByRole('button', { name: '发表' }).click();
  // The one that remains is the campaign; WeChat has closed itself.
  await expect(page.locator('iframe')).toHaveCount(1);

  // Two quick taps may ask twice to go back. The person must still end on the start page.
  await campaign.getByRole('button', { name: '回到 Peltra' }).dblclick();
  await expect(page.locator('iframe')).toHaveCount(0);
  await expect(page).toHaveURL(`${sandbox.url}/`);
});

test('a foreign page gets no data and no access', async ({ page }) => {
  // Only the source text of the function reaches the page, so it can't use imports or constants
  // from here.
  await page.route('https://foreign.example/**', (route) =>
    route.fulfill({ contentType: 'text/html', body: `<script>(${intrude})()</script>` }),
  );
  await logIn(page, member);
  await page.goto(interactionPage('https://foreign.example/'));
  await expect(page.getByText('要打开外部网页吗？')).toBeVisible();
  await expect(page.locator('iframe')).toHaveCount(0);
  await page.getByRole('button', { name: '继续打开' }).click();
  await expect(page.getByRole('heading', { name: 'foreign.example' })).toBeVisible();
  const foreign = page.frameLocator('iframe');
  // The text is set once all findings are in, so the check retries until then. The order is that
  // of the loop in intrude, followed by the attempt on the window.
  await expect(foreign.locator('body')).toHaveText(
    [
      'getSession: {"error":"Invalid Domain"}',
      'getUserInfo: {"error":"Invalid Domain"}',
      'takeScreenshotAndSaveToAlbum: {"error":"Invalid Domain"}',
      'constructor: {"error":"Unknown Handler"}',
      'window: SecurityError',
    ].join(' '),
  );
});

test('a page that floods the app with messages is stopped', async ({ page }) => {
  await page.route('https://foreign.example/**', (route) =>
    route.fulfill({ contentType: 'text/html', body: `<script>(${flood})()</script>` }),
  );
  await logIn(page, member);
  await page.goto(interactionPage('https://foreign.example/'));
  await page.getByRole('button', { name: '继续打开' }).click();
  await expect(page.getByText('这个网页出了问题，已经停下')).toBeVisible();
  await expect(page.locator('iframe')).toHaveCount(0);
});

/** Runs in the foreign page. */
function flood() {
  // Without a delay the interval fires as often as the browser allows, with 100 messages each
  // time.
  setInterval(() => {
    for (let i = 0; i < 100; i++) window.parent.postMessage(i, '*');
  });
}

/** Runs in the foreign page. */
async function intrude() {
  const findings: string[] = [];
  for (const handler of [
    'getSession',
    'getUserInfo',
    'takeScreenshotAndSaveToAlbum',
    'constructor',
  ]) {
    // Each question gets a channel of its own, so an answer can't be taken for that of another
    // handler. Assigning onmessage also starts the port, which addEventListener alone would not
    // do.
    const { port1, port2 } = new MessageChannel();
    const answer = new Promise<MessageEvent>((resolve) => {
      port1.onmessage = resolve;
    });
    window.parent.postMessage({ handler, args: [{ takeScreenshot: {} }] }, '*', [port2]);
    findings.push(`${handler}: ${JSON.stringify((await answer).data)}`);
  }
  try {
    // Reading the document of another origin throws. If it ever succeeded, the title would land in
    // the findings and the comparison would fail.
    findings.push(window.parent.document.title);
  } catch (error) {
    findings.push(`window: ${(error as Error).name}`);
  }
  document.body.textContent = findings.join(' ');
}

test('a page that fails to load says so and can be retried', async ({ page, sandbox }) => {
  await logIn(page, member);
  // This reason makes the browser log ERR_INTERNET_DISCONNECTED, the error that the journeys here
  // expect.
  await page.route('**/pages/summer.html', (route) => route.abort('internetdisconnected'));
  await page.goto(interactionPage(`${sandbox.url}/pages/summer.html`));
  await expect(page.getByText('网页打不开，请检查网络后重试')).toBeVisible();
  // The route must be gone before the retry, or the page would fail again.
  await page.unroute('**/pages/summer.html');
  await page.getByRole('button', { name: '刷新' }).click();
  const campaign = page.frameLocator('iframe');
  await expect(campaign.getByText('林小满')).toBeVisible();

  // The campaign was opened by a link, so there is no page below it.
  await campaign.getByRole('button', { name: '回到 Peltra' }).click();
  await expect(page.getByRole('navigation')).toBeVisible();
});
