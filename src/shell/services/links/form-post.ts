import { Environment } from '#core';
import { formBridgeCheck, Uuids } from '#util';
import { FormTooLongError } from './form-too-long-error';

/** A form for an outside site. */
export interface FormPost {
  url: string;
  formData: Readonly<Record<string, unknown>>;
}

const MAX_URL_LENGTH = 15_000;

/** The URL at which our back end answers with a page that posts the form. */
export function formBridgeUrl({ url, formData }: FormPost): string {
  const json = JSON.stringify(formData);
  const nonce = String(Date.now()).slice(7);
  const query = Object.entries({ a: url, k: formBridgeCheck(url, json, nonce), n: nonce, f: json })
    .map(([key, value]) => `${key}=${encodeURIComponent(value)}`)
    .join('&');
  const href = `${Environment.API_URL}/forms/submit?${query}`;
  if (href.length > MAX_URL_LENGTH) throw new FormTooLongError();
  return href;
}

export function submitHiddenForm(document: Document, post: FormPost, target: string): void {
  const form = document.createElement('form');
  const id = Uuids.generateUUID();
  Object.assign(form, { id, method: 'POST', action: post.url, target, hidden: true });
  const fields = Object.entries(post.formData).map(([name, value]) =>
    Object.assign(document.createElement('input'), { type: 'hidden', name, value: String(value) }),
  );
  form.append(...fields);
  document.body.appendChild(form);
  // A field named "submit" or "remove" would hide the form's own method of that name.
  HTMLFormElement.prototype.submit.call(form);
  document.body.removeChild(form);
}
