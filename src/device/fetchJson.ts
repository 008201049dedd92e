/** Reads public data of the identity provider. All other data come from the host. */
export async function fetchJson<Answer>(address: string): Promise<Answer> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`${new URL(address).host}: ${response.status}`);
  return response.json();
}
