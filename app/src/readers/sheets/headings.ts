// How the headings of a spreadsheet are compared: "Weld #", "weld#" and "WELD  #" are one.

export const norm = (text: unknown): string =>
  String(text ?? '')
    .toLowerCase()
    .replace(/[^a-z0-9#]/g, '')

export const loose = (text: unknown): string => norm(text).replaceAll('#', '')
