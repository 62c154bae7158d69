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

const ANALYSES = new Map<string, 'heat' | 'product'>([
  // Where on the product a test piece was taken.
  ...['BODY', 'BASE', 'LONG', 'TRANS', 'TOP', 'BOTTOM', 'HEAD', 'TAIL'].map((word): [string, 'heat'] => [word, 'heat']),
  ...[
    'H',
    'L',
    'HA',
    'HEAT',
    'LADLE',
    'CAST',
    'IST',
    'COLADA',
    'COLATA',
    'CORRIDA',
    'COULÉE',
    'SCHMELZE',
    'SCHMELZENANALYSE',
    'SCHMELZANALYSE',
  ].map((word): [string, 'heat'] => [word, 'heat']),
  ...[
    'P',
    'P1',
    'P2',
    'PR',
    'PA',
    'PROD',
    'PRODUCT',
    'CHECK',
    'PRODUCTO',
    'PRODUTO',
    'PRODOTTO',
    'PRODUIT',
    'STÜCK',
  ].map((word): [string, 'product'] => [word, 'product']),
])
