/** Whether there is nothing to see in it: some characters have neither ink nor width. */
export const isBlankText = (text: string): boolean =>
  /^[\s\p{Cc}\p{Default_Ignorable_Code_Point}\u2800]*$/u.test(text);
