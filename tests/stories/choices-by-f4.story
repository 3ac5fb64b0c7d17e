# F4 opens a list of choices as it does one of codes, on a panel and on a card.
today 31/03/2026
begin in booked
choose Contabilità > Scadenzari e partite
keys F4 Down Return
field Prospetto: Scadenzario fornitori
close
choose Contabilità > Prima nota
keys Ctrl+N Shift+Tab F4 Down Return
field Tipo: Fattura
