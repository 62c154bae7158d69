/*
 * Checks how bytes that are not Unicode become text: first the code page that belongs to a locale,
 * then the guess that a text came from elsewhere, then the encoding that Windows reports. The
 * tests for the guess pass their own `usual`, so this computer's settings play no part. The last
 * test changes the platform and PATH for the rest of the process, so tests that need the real ones
 * must stand above it.
 */
import assert from 'node:assert/strict'
import { chmodSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { test } from 'node:test'
import { usualFor } from './local-encoding.ts'
import { plainText } from './plain-text.ts'

/**
 * Latin-1 makes one byte of each sign up to \xff, so "\x9c" in a string is the byte 9C.
 */
const bytesOf = (text: string) => Buffer.from(text, 'latin1')

test('each language has its code page', () => {
  const written = {
    'pl-PL': ['Grubo\x9c\xe6;\xa3ukasz \xafak', 'Grubość;Łukasz Żak'],
    'ru-RU': ['\xb9 \xf8\xe2\xe0;\xc3\xee\xe4\xe5\xed', '№ шва;Годен'],
    'ja-JP': ['\x97n\x90\xda\x94\xd4\x8d\x86,\xee\xe0\x8b\xb4', '溶接番号,髙橋'],
    'zh-CN': ['\xba\xb8\xb7\xec\xb1\xe0\xba\xc5,\xc0\xee\xce\xb0', '焊缝编号,李伟'],
    'zh-TW': ['\xb2k\xb1\xb5', '焊接'],
    'tr-TR': ['Kal\xfdnl\xfdk;I\xfe\xfdk \xdeahin', 'Kalınlık;Işık Şahin'],
    'de-DE': ['Schwei\xdfer;i. O. \x96 4 \x80', 'Schweißer;i. O. – 4 €'],
    'sr-Latn-RS': ['zavariva\xe8', 'zavarivač'],
    en: ['\xd8 4', 'Ø 4'],
  }
  for (const [locale, [bytes, text]] of Object.entries(written))
    assert.equal(new TextDecoder(usualFor(locale)).decode(bytesOf(bytes!)), text, locale)
})

// Byte DE is Þ in windows-1252 and Ž in windows-1257. The Icelandic name holds ó, so it stays
// Western.
test('a text from a Baltic computer keeps its letters on a Western one', () => {
  const read = (bytes: string) => plainText(bytesOf(bytes), () => 'windows-1252')
  assert.equal(read('Schwei\xdfer;J. \xdeukauskas, \xd0iauliai'), 'Schweißer;J. Žukauskas, Šiauliai')
  assert.equal(read('\xdeorsteinn Gu\xf0j\xf3nsson'), 'Þorsteinn Guðjónsson')
})

test('a text from a Polish computer keeps its letters on a German one', () => {
  const read = (bytes: string) => plainText(bytesOf(bytes), () => 'windows-1252')
  assert.equal(read('\x8crednica;Materia\xb3;\xa3ukasz M\xfcller'), 'Średnica;Materiał;Łukasz Müller')
  assert.equal(read('Grubo\x9c\xe6'), 'Grubość')
  assert.equal(read('Pr\xfcfung;12 m\xb3;4 mm\xb2;\xa3 40;c\x9cur'), 'Prüfung;12 m³;4 mm²;£ 40;cœur')
})

// A shell script named `reg`, put first on PATH, answers in place of the real command. Windows
// could not run it, hence the skip.
test('on Windows a text is read as its system settings say', { skip: process.platform === 'win32' }, () => {
  const folder = mkdtempSync(join(tmpdir(), 'registry-'))
  const answer = String.raw`\r\nHKEY_LOCAL_MACHINE\\SYSTEM\\CurrentControlSet\\Control\\Nls\\CodePage\r\n`
  writeFileSync(join(folder, 'reg'), `#!/bin/sh\nprintf '${answer}    ACP    REG_SZ    1251\\r\\n\\r\\n'\n`)
  chmodSync(join(folder, 'reg'), 0o755)
  process.env.PATH = `${folder}${delimiter}${process.env.PATH}`
  Object.defineProperty(process, 'platform', { value: 'win32' })
  assert.equal(plainText(bytesOf('\xb9 \xf8\xe2\xe0')), '№ шва')
  assert.equal(plainText(Buffer.from('Prüfung')), 'Prüfung')
})
