import { drawPage } from './drawPage.js';

/** Calls a handler of the app from a page that the app shows. Throws when the app refuses. */
export function callApp(handler, ...args) {
  return new Promise((resolve, reject) => {
    const { port1: port, port2: portOfApp } = new MessageChannel();
    port.onmessage = async ({ data }) => {
      if (data.takeScreenshot) {
        port.postMessage(await drawPage(data.takeScreenshot).catch(() => null));
        return;
      }
      port.close();
      if (data.error) reject(new Error(data.error));
      else resolve(data.result);
    };
    window.parent.postMessage({ handler, args }, '*', [portOfApp]);
  });
}
