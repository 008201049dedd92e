/** The product in a scanned code: a field of a JSON object, or the text itself. */
export function parseQR(text: string): string {
  try {
    return String(JSON.parse(text)?.matnr || text);
  } catch {
    return text;
  }
}
