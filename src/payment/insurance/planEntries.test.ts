/*
 * Checks `readPlanEntries` with one list that mixes good and bad entries, and with an input that
 * is no list.
 */
import { expect, it } from 'vitest';
import { readPlanEntries } from './planEntries';

it('skips clauses of unknown types, and links that are no web pages', () => {
  const list = [
    { title: '须知', type: 'text', content: '请填写真实信息' },
    { title: '条款', type: 'link', content: '/clauses.html' },
    { title: '图片', type: 'image', url: 'https://insurer.test/plan.png' },
    { title: '脚本', type: 'link', content: 'javascript:alert(1)' },
    { title: '空', type: 'link' },
    { title: '视频', type: 'video', content: 'https://insurer.test/plan.mp4' },
    { type: 'text', content: '没有标题' },
    null,
  ];
  // The leading slash resolves `/clauses.html` against the host, without `/static/`. The five bad
  // entries, even the `null`, vanish without an error.
  expect(readPlanEntries(list, 'https://peltra.test/static/list.json')).toEqual([
    list[0],
    { title: '条款', type: 'link', content: 'https://peltra.test/clauses.html' },
    list[2],
  ]);
  expect(() => readPlanEntries({}, 'https://peltra.test/')).toThrow(TypeError);
});
