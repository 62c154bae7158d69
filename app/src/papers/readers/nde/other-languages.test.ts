/*
 * Runs whole reports in other languages through parseNDEReport and compares the outcome with one
 * common vocabulary: a method code, a date as year-month-day, and Accept or Reject. Both tests
 * share the welds of WELDS, so S-101 and S-102 stand in each sample. The first test hands over a
 * page layout beside the text; the second gives the text alone and varies only the remark beside
 * an accept.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { printed } from '../testing/printed-page.ts'
import { parseNDEReport } from './report.ts'

/**
 * A new sample has to name ISO-77 too, since a weld number on a drawing that the project lacks is
 * not the project's weld.
 */
const WELDS = ['S-101', 'S-102'].map(weldNo => ({ id: weldNo, weldNo, drawing: 'ISO-77' }))

// In each sample S-101 passes and S-102 fails, so one table of results does for all. The day comes
// before the month where both are numbers: 06/05/2026 has to give 2026-05-06.
test('reports of other countries give their method, number, day and results', () => {
  const reports: [expected: string, text: string][] = [
    [
      'PT LP-0331 2026-04-05',
      `REPORTE DE LIQUIDOS PENETRANTES
Reporte No.: LP-0331        Fecha: 05 de abril de 2026       Plano: ISO-77
No. de junta     Soldador    Indicaciones        Evaluación
S-101            W4          Ninguna             Aceptada
S-102            W4          Lineal 4 mm         Rechazada`,
    ],
    [
      'RT R-214/2026 2026-04-02',
      `RADIOGRÁFIAI VIZSGÁLATI JEGYZŐKÖNYV
Jegyzőkönyv száma: R-214/2026     Vizsgálat dátuma: 2026.04.02.    Rajzszám: ISO-77
Varrat száma     Hegesztő     Eltérés        Minősítés
S-101            H3           -              Megfelelt
S-102            H3           kötéshiba      Nem felelt meg`,
    ],
    [
      'UT 118-УЗК 2026-02-14',
      `ЗАКЛЮЧЕНИЕ № 118-УЗК по ультразвуковому контролю
Дата контроля: 14 февраля 2026 г.      Чертёж: ISO-77
№ стыка      Клеймо сварщика     Описание дефектов      Оценка
S-101        А12                 ДНО                    годен
S-102        А12                 непровар 8 мм          не годен`,
    ],
    [
      'RT RT-2026/61 2026-03-05',
      `RADYOGRAFİK MUAYENE RAPORU
Rapor No: RT-2026/61      Muayene Tarihi: 5 Mart 2026      İzometri No: ISO-77
Kaynak No     Kaynakçı     Hata          Sonuç
S-101         K7           -             KABUL
S-102         K7           Çatlak        RED`,
    ],
    [
      'PT PT-0207 2026-02-07',
      `浸 透 探 傷 試 験 成 績 書
報告書番号：PT-0207     試験日：2026年2月7日     図番：ISO-77
継手番号      溶接士        指示模様      判定
S-101     K7         無        合格
S-102     K7         線状      不合格`,
    ],
    [
      'VT VT-512/09 2026-02-04',
      `IZVJEŠTAJ O VIZUALNOM ISPITIVANJU ZAVARA br. VT-512/09
Datum: 04.02.2026.     Nacrt: ISO-77
Zavar         Zavarivač     Nalaz         Ocjena
S-101         ZV-4          bez grešaka   Prihvatljivo
S-102         ZV-4          zajed 2 mm    Neprihvatljivo`,
    ],
    // Ticks under "No conforme" reject.
    [
      'MT PM-0118 2026-05-06',
      `INFORME DE PARTÍCULAS MAGNÉTICAS
Informe nº: PM-0118     Fecha de ejecución: 06/05/2026     Plano: ISO-77
Nº de cordón     Hallazgos     Conforme     No conforme
S-101            Ninguno       X
S-102            Fisura                     X`,
    ],
    [
      'VT 44-ВИК 2026-05-07',
      `АКТ визуального и измерительного контроля № 44-ВИК
Дата контроля: 07.05.2026     Изометрия: ISO-77
Г - годен, Н - не годен
№ стыка     Характер дефектов     Заключение
S-101       нет                   Г
S-102       подрез                Н`,
    ],
  ]
  for (const [expected, text] of reports) {
    const { method, reportNo, date, rows } = parseNDEReport(text, WELDS, printed(text), true)
    // A value that was not found would stand here as "undefined" and fail the comparison.
    assert.equal(`${method} ${reportNo} ${date}`, expected)
    // The whole list is compared in order, so a heading or a legend read as a further weld fails
    // as well.
    assert.deepEqual(
      rows.map(({ weldNo, result }) => [weldNo, result]),
      [
        ['S-101', 'Accept'],
        ['S-102', 'Reject'],
      ],
      expected,
    )
  }
})

// The keys are the results expected of S-101, whose own cell says Accept each time. Under the
// empty key the film is still to be shot, which leaves the weld without a result.
test('a remark beside an accept tells of a repair, or of a film that is still to be shot, in any language', () => {
  const remarks: Record<string, string[]> = {
    'Repaired - Accept': [
      ...['Rep. zu Bericht 114', 'Riparazione di RX-1017', 'Suite à réparation', '1ª reparación', 'Po opravě'],
      ...['Reparat, vezi bul. 118', 'Efter omsvetsning', '返修后', 'Re-weld after cut out, see VT-0431'],
    ],
    Accept: ['Pore 0,5 mm, zulässig', 'Accès d’un seul côté', 'Saldatura in opera', 'Golden weld', 'See sketch'],
    '': ['Film 2 to be reshot', 'Film 2 à refaire', 'Film 2 wiederholen', 'Film 2 da ripetere', 'Film 2 opnieuw maken'],
  }
  for (const [expected, texts] of Object.entries(remarks))
    for (const remark of texts) {
      const { rows } = parseNDEReport(
        `RADIOGRAPHIC REPORT     Drawing ISO-77

Weld No      Welder     Result      Remarks
S-101        A12        Accept      ${remark}
S-102        A12        Accept`,
        WELDS,
      )
      // A lost row gives undefined, which strictEqual tells from '', so S-101 must be there even
      // where its result is empty.
      assert.equal(rows.find(({ weldNo }) => weldNo === 'S-101')?.result, expected, remark)
    }
})
