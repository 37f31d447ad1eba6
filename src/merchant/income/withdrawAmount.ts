/** Parses an amount in yuan to whole fen, without rounding errors. Undefined when the text isn't an amount. */
export function parseFen(yuan: string): number | undefined {
  const [, whole, fraction = ''] = /^(\d+)(?:\.(\d*))?$/.exec(yuan) ?? [];
  return whole === undefined ? undefined : Number(whole + fraction.slice(0, 2).padEnd(2, '0'));
}

/** Why the amount can't be withdrawn. Undefined when it can. Both are decimal texts. */
export function checkWithdrawAmount(amount: string, balance: string): string | undefined {
  const available = parseFen(balance);
  const wanted = parseFen(amount.replace(/^-/, ''));
  if (wanted === undefined) return '请输入合法金额';
  if (amount.startsWith('-') || !/[1-9]/.test(amount)) return '提现金额需要大于0';
  if ((amount.split('.')[1] ?? '').length > 2) return '小数不能超过2位';
  if (available === undefined) return '请输入合法金额';
  return wanted > available ? '不能超过可提现金额' : undefined;
}
