/** Without its stores the app can't start: the launch screen in index.html says so. */
export function showStartupFailure(error: unknown): void {
  console.error(error);
  const failure = document.createElement('div');
  failure.setAttribute('role', 'alert');
  failure.innerHTML = `
    <h1>无法读取本机数据</h1>
    <p>请关闭无痕浏览，或为手机腾出一些空间，再试一次。</p>
    <button type="button">重试</button>`;
  failure.querySelector('button')?.addEventListener('click', () => window.location.reload());
  document.getElementById('launch-screen')?.append(failure);
}
