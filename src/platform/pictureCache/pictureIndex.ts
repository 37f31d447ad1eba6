import type { Database } from '@sqlite.org/sqlite-wasm';

/** The size and the last use of each cached picture. */
export class PictureIndex {
  constructor(private readonly database: Database) {
    database.exec(
      'CREATE TABLE IF NOT EXISTS pictures (address TEXT PRIMARY KEY, size INTEGER, lastUse INTEGER)',
    );
  }

  /** Returns false also when the size differs: the file is incomplete. */
  has(address: string, size: number | undefined): boolean {
    return (
      this.database.selectValue('SELECT size FROM pictures WHERE address = ?', address) === size
    );
  }

  add(address: string, size: number, now: number): void {
    this.database.exec('INSERT OR REPLACE INTO pictures VALUES (?, ?, ?)', {
      bind: [address, size, now],
    });
  }

  markUsed(address: string, now: number): void {
    this.database.exec('UPDATE pictures SET lastUse = ? WHERE address = ?', {
      bind: [now, address],
    });
  }

  /** Removes the least recently used pictures until the rest fits into `size` bytes. Returns the removed ones. */
  shrinkTo(size: number): string[] {
    const forgotten = this.database.exec(
      `DELETE FROM pictures WHERE address IN (
        SELECT address FROM (
          SELECT address, sum(size) OVER (ORDER BY lastUse DESC, address) AS total FROM pictures
        ) WHERE total > ?
      ) RETURNING address`,
      { bind: [size], returnValue: 'resultRows', rowMode: 0 },
    );
    return forgotten as string[];
  }
}
