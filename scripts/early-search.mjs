/** Sends the first search, which index.html sends ahead, to the back end that the build is for. */
export function addressEarlySearch(html, apiUrl) {
  if (!apiUrl) return html;
  const addressed = html.replace("API_URL = '/api'", () => `API_URL = ${JSON.stringify(apiUrl)}`);
  if (addressed === html) throw new Error('index.html has no place for the URL of the back end.');
  return addressed;
}
