export interface Birthday {
  year: number;
  month: number;
  day: number;
}

const [minInsuredAge, maxInsuredAge] = [1, 70];

export const insurableAgeNotice = `投保年龄范围为${minInsuredAge}岁（含）-${maxInsuredAge}岁（含）`;

/** The range of birthdays that an insurance accepts. */
export function findInsurableBirthdays(now: Date): Record<'min' | 'max', Date> {
  const yearsAgo = (years: number, days = 0) =>
    new Date(now.getFullYear() - years, now.getMonth(), now.getDate() + days);
  return { min: yearsAgo(maxInsuredAge + 1, 1), max: yearsAgo(minInsuredAge) };
}

export function isInsurable({ year, month, day }: Birthday, now: Date): boolean {
  const { min, max } = findInsurableBirthdays(now);
  const birthday = new Date(year, month - 1, day);
  return min <= birthday && birthday <= max;
}

/** The birthday is a part of the number. Undefined if the text isn't the number of an ID card. */
export function readBirthday(idCardNo: string): Birthday | undefined {
  const parts = /^\d{6}(\d{4})(\d\d)(\d\d)\d{3}[\dX]$/i.exec(idCardNo);
  if (!parts) return undefined;
  const [year = 0, month = 0, day = 0] = parts.slice(1).map(Number);
  return { year, month, day };
}
