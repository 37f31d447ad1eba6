import { expect, it } from 'vitest';
import { generateUuid } from './generateUuid';

it('makes ids of version 4, each another one', () => {
  const ids = Array.from({ length: 50 }, generateUuid);
  for (const id of ids) {
    expect(id).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/);
  }
  expect(new Set(ids).size).toBe(50);
});
