/** Sends a request to the server of these pages. Throws refusals with a text for people. */
export async function ask(matter, values) {
  const response = await fetch(`/pages/${matter}`, {
    method: 'POST',
    body: JSON.stringify(values),
  });
  const answer = await response.json();
  if (!response.ok) throw new Error(answer.msg);
  return answer;
}
