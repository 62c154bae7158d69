/*
 * Feeds whole forms in Hungarian, Turkish and German through the WPS and WPQ parsers and compares
 * the fields that come out. The forms are plain text with three blanks between cells, so the
 * spacing within the strings is part of the input.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { parseWPQ } from './wpq.ts'
import { parseWPS } from './wps.ts'

test('a Hungarian procedure, a Turkish and a German certificate, without a word of English', () => {
  const { number, pqr, process, positions, thkMin, preheat, pwht } = parseWPS(`HEGESZTÉSI UTASÍTÁS (WPS)
WPS száma   TG-141-07   Revízió   2
WPQR száma   QR-55   Hegesztési eljárás   141
Hegesztési helyzet   PH   Falvastagság (mm)   3 - 12
Előmelegítési hőmérséklet   20 °C   Hőkezelés hegesztés után   nincs`)
  assert.deepEqual([number, pqr, process, positions], ['TG-141-07', 'QR-55', 'GTAW', 'PH'])
  // Metric values come out in inches and °F: 3 mm / 25.4 = 0.1181, and 20 °C × 1.8 + 32 = 68.
  assert.deepEqual([thkMin, preheat, pwht], ['0.1181', '68', 'None'])

  const { name, stamp, wpqNo, qualDate, quals } = parseWPQ(
    `KAYNAKÇI SERTİFİKASI TS EN ISO 9606-1
Kaynakçının adı   Emre Aksoy   Kaynakçı damgası   EA 7
Sertifika No   Q-118   WPS No   W-14
Kaynak yöntemi   141   Kaynak tarihi   12.03.2024
Kaynak metali kalınlığı   5,0 mm   ≥ 3 mm`,
    true,
  )
  assert.deepEqual([name, stamp, wpqNo, qualDate], ['Emre Aksoy', 'EA 7', 'Q-118', '2024-03-12'])
  // The least thickness comes from the range "≥ 3 mm", not from the 5,0 mm beside it, which would
  // give 0.1969.
  assert.deepEqual([quals[0]?.process, quals[0]?.minThk], ['GTAW', '0.1181'])

  const german = parseWPQ(
    `Schweißer-Prüfungsbescheinigung
Bezeichnung: ISO 9606-1 141 T BW FM5 S s2,0 D53 H-L045 ss nb
WPS-Bezug: WPS-141-01   Prüfer oder Prüfstelle – Beleg-Nr.: TÜV-26-5512
Name des Schweißers: Tim Becker   Legitimation: W15
Schweißprozess   141   141
Datum des Schweißens: 12.11.2026   Gültig bis: 11.11.2029`,
    true,
  )
  assert.deepEqual([german.stamp, german.wpqNo, german.wpsFollowed], ['W15', 'TÜV-26-5512', 'WPS-141-01'])
})
