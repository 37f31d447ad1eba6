/*
 * Checks which texts a language tag selects and how they change at run time. The second test
 * leaves the shared locale at 'en', so a test added after it would start in English.
 */
import { expect, test } from 'vitest';
import { currentLocale, currentTranslations, resolveAppLocale } from './translations';

test.each([
  ['und', 'zh'],
  ['zh-CN', 'zh'],
  ['en-GB', 'en'],
  ['fr', 'zh'],
])('selects the texts for the language %s: %s', (tag, locale) => {
  expect(resolveAppLocale(tag)).toBe(locale);
});

test('changes the texts with the locale, and notifies only about a change', () => {
  let changes = 0;
  currentLocale.subscribe(() => changes++);

  expect(currentTranslations().core.navigation.bottom.ticket).toBe('票夹');
  currentLocale.setValue('en');
  currentLocale.setValue('en');
  expect(currentTranslations().core.navigation.bottom.ticket).toBe('ticket');
  expect(changes).toBe(1);
});
