/*
 * Pins that a link on the maker's page, whatever its case, swaps its old query for p, j and n,
 * without the empty client, while a survey link keeps its own.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { ratingLink } from './rating-link.ts'

test('only the maker’s own page is told what is rated', () => {
  const job = { job: 'Unit 5 Piping', client: '', contact: 'QC Lead' }
  const page = 'https://rate.example/job'
  assert.equal(
    ratingLink(' https://Rate.example/job?old=1', job, page),
    'https://Rate.example/job?p=service&j=Unit+5+Piping&n=QC+Lead',
  )
  assert.equal(ratingLink('https://survey.example/?id=7', job, page), 'https://survey.example/?id=7')
  assert.equal(ratingLink('https://survey.example/?id=7', job, ''), 'https://survey.example/?id=7')
})
