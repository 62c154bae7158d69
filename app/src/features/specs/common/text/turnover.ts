/** The documents of the finished work. Reports, too, are handed over, each on its own day. */
export const TURNOVER_PACKAGE =
  /turnover|dossier|completion documents?|\b(?:job|data) books?\b|(?:final|as-built) (?:quality )?document(?:s|ation)?\b|as-built (?:file|drawings?)|record drawings|history docket|close-?out|final (?:\w+ ){0,2}(?:package|file|drawings|records)|document(?:s|ation)? packages?|\b(?:package|documentation|documents|quality records)\b[^.;]{0,60}\bhanded over|hand[ -]?over (?:the )?(?:\w+ )?(?:package|documentation|documents)/i
