# A mirror doesn't follow its purchase, and who changes or deletes that is told so.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FARC
fill Cliente/fornitore: F00005
fill Documento n.: 7
to-cell 1 Conto
type-rows 1: 30.01.001 | 800 | 22
keys Ctrl+S
close
row 1: FARC Officina Belli 976,00
row 2: INRC 976,00
open Officina Belli
press Modifica
fill-cell 1 Imponibile: 900
keys Ctrl+S
see è rimasta com'era
keys Return
close
press Elimina
press Elimina
see è rimasta com'era
keys Return
rows 1
quit
