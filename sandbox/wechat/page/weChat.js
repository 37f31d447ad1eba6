/** Shows what the app asks of WeChat, and sends the answer back to the app. */

import { ask } from '/pages/ask.js';

/**
 * Codes for `answer`, where 0 means done: the button in the header sends this one, and 拒绝 on the
 * login screen sends `refused`.
 */
const cancelled = -2;
const refused = -4;
const sentNoticeMs = 900;

const miniProgramPages = {
  'pages/home/index': '首页',
  'pages/profile/index': '个人主页',
  'packages/details/pages/index/index': '活动详情',
  'packages/club/pages/coach/invite/index': '教练邀请',
  'packages/club/pages/club-stuff-invitation/club-stuff-invitation': '管理员邀请',
  'packages/payment/pages/pay/index': '支付',
};

/** The window of the app, and the only origin that may read the answer. */
let app;
/**
 * Filled at the end of the module, before the app hears "ready", so the screens read it without a
 * check.
 */
let people;

function make(tag, properties, ...children) {
  const element = Object.assign(document.createElement(tag), properties);
  // Lets callers write `description && text(...)`: a missing description adds nothing, where
  // `append` would print the word "undefined".
  element.append(...children.filter(Boolean));
  return element;
}

const text = (tag, className, textContent) => make(tag, { className, textContent });
const button = (textContent, onclick, className = '') =>
  make('button', { type: 'button', textContent, onclick, className });
const picture = (source, className) =>
  make('img', {
    className,
    alt: '',
    src: source instanceof Blob ? URL.createObjectURL(source) : source,
  });

/**
 * Needs `app`, which the message listener sets. The browser drops the message if that window has
 * moved to another origin.
 */
function answer(errorCode, values = {}) {
  app.window.postMessage({ errorCode, ...values }, app.origin);
}

function show(title, leave, ...content) {
  document.body.replaceChildren(
    make(
      'header',
      {},
      button(leave, () => answer(cancelled)),
      text('h1', '', title),
    ),
    make('main', {}, ...content),
  );
}

function showAuthorisation({ state }) {
  const { nickname, avatar } = people.owner;
  const allow = async ({ target }) => {
    // A second tap would ask the server for a second code.
    target.disabled = true;
    const response = await fetch('codes', { method: 'POST' });
    const { code } = await response.json();
    answer(0, { code, state });
  };
  show(
    '微信登录',
    '取消',
    make(
      'section',
      { className: 'authorisation' },
      picture('/app_icon.svg', 'appIcon'),
      text('h2', '', 'Peltra 申请获得你的昵称和头像'),
      make('div', { className: 'person' }, picture(avatar, 'avatar'), text('b', '', nickname)),
      make(
        'footer',
        {},
        button('拒绝', () => answer(refused, { state })),
        button('允许', allow, 'main'),
      ),
    ),
  );
}

/**
 * An image file is its own preview. Other requests become a card whose label depends on `type`:
 * `shareWebPage` gives 网页, and a type without an entry, such as `shareFile`, gives 文件 with the
 * file's name if there is no title.
 */
function drawCard({ type, title, description, thumbnail, file }) {
  if (file?.type.startsWith('image/')) return picture(file, 'picture');
  const kind = { shareMiniProgram: '小程序', shareWebPage: '网页' }[type] ?? '文件';
  return make(
    'article',
    { className: 'card' },
    text('h3', '', title ?? file.name),
    description && text('p', '', description),
    thumbnail && picture(thumbnail, ''),
    text('small', '', kind),
  );
}

/** Returns the page that a friend opens from a card, if the card has one. */
function findFriendsPage({ path = '', url = '' }, nickname) {
  // The ticket page gets the card's whole query: `some/page?exchangeCode=7` leads to
  // `/pages/ticket.html?exchangeCode=7`.
  if (path.includes('exchangeCode=')) {
    return [`/pages/ticket.html?${path.split('?')[1]}`, `看看${nickname}收到的票`];
  }
  return url.includes('/route-team-invitation?') ? [url, `看看${nickname}收到的邀请`] : undefined;
}

/** A new window stands for the friend's phone. */
function drawFriendsLink([href, textContent]) {
  const link = make('a', { href, target: '_blank', rel: 'noopener', textContent });
  return make(
    'footer',
    {},
    link,
    button('返回 Peltra', ({ target }) => target.closest('dialog').close(), 'main'),
  );
}

/** Friends accept invitations to a club at once. */
async function acceptCard(path, friendId) {
  const body = JSON.stringify({ path, friendId });
  const response = await fetch('cards', { method: 'POST', body });
  return (await response.json()).reply;
}

function confirmSending(request, { id, nickname, avatar }) {
  const dialog = make('dialog', { onclose: () => dialog.remove() });
  const send = async () => {
    const sent = text('p', 'sent', '已发送');
    const friendsPage = findFriendsPage(request, nickname);
    if (friendsPage) {
      dialog.replaceChildren(sent, drawFriendsLink(friendsPage));
      // Replaces the handler that only removes the dialog. From here on, closing it by the button
      // or with Escape tells the app that the card was sent, so the app waits while the sender
      // looks at the friend's page.
      dialog.onclose = () => answer(0);
      return;
    }
    dialog.replaceChildren(sent);
    // The reply is awaited before the timer starts, so the sender has the full 900 ms to read it.
    // Requests without a path skip the server.
    if (request.path) dialog.append(text('p', 'reply', await acceptCard(request.path, id)));
    // The last argument is handed to `answer` as its error code.
    setTimeout(answer, sentNoticeMs, 0);
  };
  dialog.append(
    text('h2', '', '发送给'),
    make('div', { className: 'person' }, picture(avatar, 'avatar'), text('b', '', nickname)),
    drawCard(request),
    make(
      'footer',
      {},
      button('取消', () => dialog.close()),
      button('发送', send, 'main'),
    ),
  );
  document.body.append(dialog);
  dialog.showModal();
}

/** Without `onChoose`, the rows can't be tapped. */
function drawFriends(onChoose) {
  const rows = people.friends.map((friend) => {
    const content = [picture(friend.avatar, 'avatar'), friend.nickname];
    const row = onChoose
      ? make('button', { type: 'button', onclick: () => onChoose(friend) }, ...content)
      : make('div', {}, ...content);
    return make('li', {}, row);
  });
  return make('ul', {}, ...rows);
}

function showShare(request) {
  // A post on the timeline has no single receiver, so it skips the list of friends and
  // `acceptCard`.
  if (request.scene === 'timeline') {
    const publish = ({ target }) => {
      target.disabled = true;
      target.textContent = '已发表';
      setTimeout(answer, sentNoticeMs, 0);
    };
    const post = make('section', { className: 'post' }, drawCard(request));
    show('发表到朋友圈', '取消', post, button('发表', publish, 'main'));
    return;
  }
  show(
    '发送给朋友',
    '取消',
    drawFriends((friend) => confirmSending(request, friend)),
  );
}

/** Refuses a price that differs from the order's. */
async function showPayment({ orderId, price, recipientName }) {
  const page = make('section', { className: 'payment' });
  // Shown while still empty, so that 关闭 works during the request for the order. Later steps only
  // swap the content of `page`.
  show('Peltra 小程序', '关闭', page);
  // Also used after a failed payment or a wrong price, so 0 only says that the person came back,
  // not that the order is paid.
  const goBack = () => answer(0);
  const end = (title, ...others) =>
    page.replaceChildren(text('h2', '', title), ...others, button('返回 Peltra', goBack, 'main'));

  try {
    const due = await ask('due-payment', { orderId });
    // `price` is text from the card's query, and the comparison is strict: the server must send
    // the same text, as "30" and "30.00" differ.
    if (due.price !== price) {
      end('金额和订单不一致，不能支付');
      return;
    }
    const payNow = async ({ target }) => {
      target.disabled = true;
      try {
        await ask('payment', { orderId });
        end('支付成功', text('strong', '', `¥${price}`));
      } catch ({ message }) {
        end(message);
      }
    };
    page.replaceChildren(
      text('p', '', `付给 ${recipientName}`),
      text('strong', '', `¥${price}`),
      text('p', '', due.title),
      button('立即支付', payNow, 'main'),
      button('零钱不足时会怎样', () => end('零钱不足，支付失败')),
    );
  } catch ({ message }) {
    end(message);
  }
}

function showMiniProgram({ path }) {
  const [page, query = ''] = path.split('?');
  // Drops parameters without a value: `a=1&b=` leaves only `a`. For a payment, the pairs become
  // the argument of `showPayment`, so their names must match `orderId`, `price` and
  // `recipientName`.
  const values = [...new URLSearchParams(query)].filter(([, value]) => value);
  if (page.startsWith('packages/payment/')) {
    showPayment(Object.fromEntries(values));
    return;
  }
  show(
    'Peltra 小程序',
    '关闭',
    make(
      'section',
      { className: 'miniProgram' },
      text('h2', '', miniProgramPages[page] ?? page),
      make(
        'dl',
        {},
        ...values.flatMap(([key, value]) => [text('dt', '', key), text('dd', '', value)]),
      ),
    ),
  );
}

function showChats() {
  show('微信', '返回 Peltra', drawFriends());
}

/**
 * The keys are the request types that the app may send. A new type needs an entry here, or the
 * listener has nothing to call.
 */
const screens = {
  authorise: showAuthorisation,
  shareWebPage: showShare,
  shareMiniProgram: showShare,
  shareFile: showShare,
  openMiniProgram: showMiniProgram,
  openApp: showChats,
};

window.addEventListener('message', ({ source, origin, data }) => {
  // Only the embedding window is heard, and only its first message: once `app` is set, later ones
  // are ignored. One load of the page therefore serves one request.
  if (source !== window.parent || app) return;
  app = { window: source, origin };
  screens[data.request.type](data.request);
});

people = await (await fetch('people')).json();
// Comes after the listener and the people are in place, because the app may send its request as
// soon as it hears this. The app's origin is still unknown, hence `*`. Opened on its own, the page
// is its own parent and stays silent.
if (window.parent !== window) window.parent.postMessage('ready', '*');
