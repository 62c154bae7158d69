// Welds, welders and WPSs in the command palette.
import { forSearch } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { type Entry, finders } from '../../../base/kernel/window/palette.ts'
import { go, render } from '../../../base/kernel/window/screen.ts'
import { enterRecord } from '../../../base/page/register.ts'
import { openWeld } from './weld-drawer.ts'
import { findsWords, pWelds } from './weld-list.ts'
import { editWelder } from './welder-editor.ts'

/**
 * The limits hold for each group by itself, so a search can list 8 welds and 6 welders together.
 */
const MOST_WELDS = 8
const MOST_OTHERS = 6

/** Who types a stamp means the welder; who types anything else is likelier to mean a weld. */
function weldsAndWelders(text: string): Entry[] {
  // One stamp that begins with the text is enough: with a stamp D101, typing "d1" puts the welders
  // first. Both groups are listed either way. The text is compared as it comes, so it must already
  // have the form that forSearch gives.
  const isStamp = db.welders.some(({ stamp }) => forSearch(stamp).startsWith(text))
  return isStamp ? [...welders(text), ...welds(text)] : [...welds(text), ...welders(text)]
}

const welders = (text: string): Entry[] =>
  db.welders
    .filter(({ stamp, name }) => forSearch(`${stamp}\n${name}`).includes(text))
    .slice(0, MOST_OTHERS)
    .map(({ id, stamp, name }) => ({
      group: 'Welders',
      label: `${stamp} ${name}`,
      icon: 'person',
      pick() {
        go('welders')
        editWelder(id)
      },
    }))

/** As they are searched at every key. */
const weldTexts = () =>
  memoData('welds in the palette', () =>
    pWelds().map(weld => {
      // Reports of additional and earlier examinations are searched too, so an old report number
      // still leads to its weld.
      const { weldNo, drawing, spool, welders, ndeReport, exams, ndeHistory } = weld
      const reports = [...(exams ?? []), ...(ndeHistory ?? [])].map(({ report }) => report)
      return { weld, text: forSearch([weldNo, drawing, spool, welders, ndeReport, ...reports].join('\n')) }
    }),
  )

function welds(text: string): Entry[] {
  const found = weldTexts().flatMap(one => (one.text.includes(text) ? one.weld : []))
  // Only when the text as a whole is found nowhere, and has a space in it, are its words looked
  // for by findsWords. The push is harmless to the memo, since flatMap has made a new array.
  if (found.length === 0 && text.includes(' ')) found.push(...pWelds().filter(findsWords(text)))
  // Gives 0 for a number that begins with the text and 1 for any other, so the ascending sort puts
  // the former first. The sort is stable and runs before the cut to 8, so a weld that begins with
  // the text is not crowded out by one that merely contains it.
  const begins = (weldNo = '') => Number(!forSearch(weldNo).startsWith(text))
  return found
    .sort((a, b) => begins(a.weldNo) - begins(b.weldNo))
    .slice(0, MOST_WELDS)
    .map(weld => ({
      group: 'Welds',
      label: weld.weldNo ?? '',
      icon: 'weld',
      hint: [weld.drawing, weld.lineClass, weld.welders].filter(Boolean).join(' · '),
      pick() {
        go('welds')
        openWeld(weld.id)
        render()
      },
    }))
}

const procedures = (text: string): Entry[] =>
  db.wps
    .filter(({ number }) => forSearch(number).includes(text))
    .slice(0, MOST_OTHERS)
    .map(({ id, number, process }) => ({
      group: 'WPS',
      label: number,
      hint: process,
      icon: 'wps',
      pick() {
        go('wps')
        enterRecord('wps', id)
      },
    }))

export const installPaletteEntries = (): void => void finders.push(weldsAndWelders, procedures)
