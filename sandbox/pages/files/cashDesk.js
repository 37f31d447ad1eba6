/** Both pay pages ask here what is due, and bring the money. A refusal is thrown in words. */
export async function askCashDesk(matter, orderId) {
  const response = await fetch(`/pages/${matter}`, {
    method: 'POST',
    body: JSON.stringify({ orderId }),
  });
  const answer = await response.json();
  if (!response.ok) throw new Error(answer.msg);
  return answer;
}
