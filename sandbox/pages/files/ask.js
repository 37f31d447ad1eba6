/** What the pages of this folder ask their own server. A refusal is thrown in words. */
export async function ask(matter, values) {
  const response = await fetch(`/pages/${matter}`, {
    method: 'POST',
    body: JSON.stringify(values),
  });
  const answer = await response.json();
  if (!response.ok) throw new Error(answer.msg);
  return answer;
}
