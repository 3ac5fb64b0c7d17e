# A purchase that was paid in cash stays paid when its supplier's code is typed again, or was another one's.
today 31/03/2026
begin in professionals
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 16/02/2026
fill Causale: FA
fill Cliente/fornitore: F00010
fill Pagamento: CONT
fill Documento n.: 3
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 500
fill-cell 1 Aliquota: 22
keys Ctrl+S
press Niente
close
rows 2

# Typed again, as the question about her fee says
open FA
press Modifica
fill Cliente/fornitore: F00010
field Pagamento: CONT
field Saldata con: CONT
keys Ctrl+S
press Niente
see Salvato
close
rows 2
open FA
press Modifica
fill Cliente/fornitore: F00004
field Pagamento: CONT
keys Ctrl+S
see Salvato
close
rows 2

# Terms that nobody has chosen are the new supplier's.
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
field Pagamento: BB30FM
fill Cliente/fornitore: F00005
field Pagamento: BB30
