/** The id comes from outside: only letters, digits, "-" and "_" of it become part of a file's name. */
export function nameAnswersFile(questionnaireId: string): string {
  const name = questionnaireId.replace(/[^\p{L}\p{N}_-]+/gu, '-').replace(/^-+|-+$/g, '');
  return `${name.slice(0, 80) || '用户信息表'}.xlsx`;
}
