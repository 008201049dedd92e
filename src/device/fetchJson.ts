/** Reads public data of the identity provider. All other data come from the host. */
export async function fetchJson<Answer>(address: string, cache?: RequestCache): Promise<Answer> {
  const response = await fetch(address, { cache });
  if (!response.ok) throw new Error(`${new URL(address).host}: ${response.status}`);
  return response.json();
}
