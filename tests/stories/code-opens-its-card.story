# Shift+F4 opens the card that a code stands for, also where cards are numbered and known by something else.
today 31/03/2026
begin in booked
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: PAG
fill-cell 1 Conto dare: F00004
to-cell 1 Partita
keys Shift+F4
see F00004-26-214
keys Escape
close
fill-cell 1 Conto dare: C00002
fill-cell 1 Partita: 261/NC
to-cell 1 Partita
keys Shift+F4
see C00002-26-1/NC
keys Escape
close
press Annulla
press Abbandona
quit

begin in centred
choose Contabilità > Aggregazioni di centri di costo
keys Ctrl+N
fill Codice: TUTTO
fill-cell 1 Aggregazione: PIENO
keys Ctrl+S Escape
open TUTTO
press Modifica
to-cell 1 Aggregazione
keys Shift+F4
see Vendite con metà degli uffici
field Codice: PIENO
