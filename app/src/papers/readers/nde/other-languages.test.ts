import assert from 'node:assert/strict'
import { test } from 'node:test'
import { printed } from '../testing/printed-page.ts'
import { parseNDEReport } from './report.ts'

const WELDS = ['S-101', 'S-102'].map(weldNo => ({ id: weldNo, weldNo, drawing: 'ISO-77' }))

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
  ]
  for (const [expected, text] of reports) {
    const { method, reportNo, date, rows } = parseNDEReport(text, WELDS, printed(text), true)
    assert.equal(`${method} ${reportNo} ${date}`, expected)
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
