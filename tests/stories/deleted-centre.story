# An entry whose cost centre is deleted while it is typed isn't saved until its amount has gone to another one.
today 31/03/2026
begin in centred
choose Contabilità > Centri di costo
keys Ctrl+N
fill Codice: NEW
fill Descrizione: Nuovo
keys Ctrl+S
see Salvato
keys Escape
close
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 9
to-cell 1 Conto
type-rows 1: 30.01.001 | 1000 | 22
to-cell 1 Imponibile
keys Ctrl+K
press Azzera
type NEW
keys Return Return
type 1000
keys Return
keys Ctrl+S
choose Contabilità > Centri di costo
type NEW
press Elimina
press Elimina
close
keys Ctrl+S
see nella riga 1 c'è il codice NEW (Centri di costo)
press OK
caret 1 Imponibile
keys Ctrl+K
fill-cell 1 Centro: BAR
keys Ctrl+S Ctrl+S
see Salvato
