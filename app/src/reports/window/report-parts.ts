// What printed reports have in common.
import { type Html, html, type Value } from '../../page/html.ts'

/** The table under the product's mark: what identifies the paper. */
export const metaTable = (rows: readonly (readonly [label: string, value: Value])[]): Html =>
  html`<table class="meta">${rows.map(([label, value]) => html`<tr><td>${label}</td><td>${value || '—'}</td></tr>`)}</table>`

/** Room for signatures by hand. */
export const signBlock = (rows: readonly (readonly [role: string, name?: string, date?: string])[]): Html =>
  html`<table class="sign"><thead><tr><th>Role</th><th>Name</th><th>Signature</th><th>Date</th></tr></thead>
    <tbody>${rows.map(([role, name, date]) => html`<tr><td>${role}</td><td>${name}</td><td></td><td>${date}</td></tr>`)}</tbody></table>`
