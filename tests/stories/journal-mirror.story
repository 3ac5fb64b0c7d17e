# A mirror follows its purchase, until somebody changes it by hand. It can't be made of the supplier's own code, without a
# rate: Return goes back to that.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FARC
fill Cliente/fornitore: F00005
fill Documento n.: 7
to-cell 1 Conto
type-rows 1: 30.01.001 | 800 | N6.7
keys Ctrl+S
see l'integrazione non avrebbe IVA
keys Return
not see Salvato
fill-cell 1 Aliquota: 22
keys Ctrl+S
close
row 1: FARC Officina Belli 976,00
row 2: INRC 976,00
open Officina Belli
press Modifica
fill-cell 1 Imponibile: 900
keys Ctrl+S
not see rimasta
close
row 2: INRC 1.098,00
rows 2

# A purchase that turns out to be an ordinary one has no mirror, and gets it back.
open Officina Belli
press Modifica
fill Causale: FA
keys Ctrl+S
close
rows 1
open Officina Belli
press Modifica
fill Causale: FARC
keys Ctrl+S
close
row 2: INRC 1.098,00

open INRC
press Modifica
fill-cell 1 Imponibile: 950
keys Ctrl+S
close
open Officina Belli
press Modifica
fill-cell 1 Imponibile: 1000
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
