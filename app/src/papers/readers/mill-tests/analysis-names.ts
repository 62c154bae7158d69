// Tells the analysis of a heat from that of its product.
import type { LayoutCell } from '../document.ts'
import { namesResult } from './limits.ts'

/** Of which analysis a row or a column is: "H", "Ladle", "Value" or "P2". */
export const analysisOf = ({ s }: Pick<LayoutCell, 's'>): 'heat' | 'product' | undefined =>
  // "Corrida/Heat"
  s
    .split('/')
    .map(word => ANALYSES.get(word.replace(/\.$|-\d$/, '').toUpperCase()) ?? (namesResult(word) ? 'heat' : undefined))
    .find(analysis => analysis)

const names = (analysis: 'heat' | 'product', words: string) =>
  words.split(' ').map((word): [string, 'heat' | 'product'] => [word, analysis])

const ANALYSES = new Map([
  // Where on the product a test piece was taken.
  ...names('heat', 'BODY BASE LONG TRANS TOP BOTTOM HEAD TAIL'),
  ...names('heat', 'H L HA HEAT LADLE CAST IST COLADA COLATA CORRIDA COULÉE SCHMELZE SCHMELZENANALYSE SCHMELZANALYSE'),
  ...names('product', 'P P1 P2 PR PA PROD PRODUCT CHECK PRODUCTO PRODUTO PRODOTTO PRODUIT STÜCK STÜCKANALYSE'),
])

/** Also under "Item": there other words name the product. */
export const namesAnalysis = (cell: string): boolean =>
  /^(?:(?:heat|ladle|cast|product|check) analysis|actual|(?:test )?results?)$/i.test(cell)
