export const cellphoneLength = 11;

/** "13812345678" → "+86 138 1234 5678". Returns a number without eleven digits in a row as it was typed. */
export function formatCellphoneForDisplay(cellphone: string, countryCode: string): string {
  return `${countryCode} ${cellphone.replace(/(\d{3})(\d{4})(\d{4})/g, '$1 $2 $3')}`;
}
