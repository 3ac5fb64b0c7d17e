# What the centres bear for a job names it by its code, which F4 or its name gives.
today 31/03/2026
begin in centred
choose Contabilità > Commesse
keys Ctrl+N
fill Codice: ponte
fill Descrizione: Ponte sul Secchia
keys Ctrl+S Escape
close
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 214
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+K
fill Commessa: pon
field Commessa: PONTE
keys Ctrl+S Ctrl+S Escape
close

choose Contabilità > Movimenti dei centri di costo
keys Return
field Commessa: PONTE
keys Ctrl+N
to-cell 1 Centro
type-rows 1: bar | 30.01.001 | -10
to-cell 1 Importo
keys Ctrl+Tab F4 Return
field Commessa: PONTE
field Fuori budget: No
fill Commessa: stand
field Commessa: STAND
