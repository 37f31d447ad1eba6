import { expect, test } from 'vitest';
import { currentLocale, currentTranslations, resolveAppLocale } from './translations';

test.each([
  ['und', 'zh'],
  ['zh-CN', 'zh'],
  ['en-GB', 'en'],
  ['fr', 'zh'],
])('%s reads the texts of %s', (tag, locale) => {
  expect(resolveAppLocale(tag)).toBe(locale);
});

test('texts follow the locale, and setting it twice announces one change', () => {
  let changes = 0;
  currentLocale.subscribe(() => changes++);

  expect(currentTranslations().core.navigation.bottom.ticket).toBe('票夹');
  currentLocale.setValue('en');
  currentLocale.setValue('en');
  expect(currentTranslations().core.navigation.bottom.ticket).toBe('ticket');
  expect(changes).toBe(1);
});
