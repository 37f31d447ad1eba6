/** Removes all characters except letters, digits, "-" and "_" from the id, since it comes from outside. */
export function nameAnswersFile(questionnaireId: string): string {
  const name = questionnaireId.replace(/[^\p{L}\p{N}_-]+/gu, '-').replace(/^-+|-+$/g, '');
  return `${name.slice(0, 80) || '用户信息表'}.xlsx`;
}
