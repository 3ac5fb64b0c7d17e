# A supplier's invoice comes on paper and by mail, and its number reads 12 on one and 0012 or 12/A on the other: it is registered once.
today 31/03/2026
steps invoice
    fill Data: 20/03/2026
    fill Causale: FA
    fill Cliente/fornitore: F00005
    fill Documento n.: #
steps amount
    fill-cell 1 Conto: 30.01.001
    fill-cell 1 Imponibile: #
    fill-cell 1 Aliquota: 22
    keys Ctrl+S
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
do invoice: 12
fill Data documento: 10/03/2026
do amount: 1200
see Salvato

do invoice: 0012
fill Data documento: 11/03/2026
do amount: 50
see Questo documento è già registrato
fill Documento n.: 12/A
keys Ctrl+S
see Salvato

do invoice: 12/B
fill Data documento: 10/03/2026
do amount: 1200
see già registrato il documento 12, dello stesso giorno e dello stesso importo
picture purchase-twice
keys Return
focus Documento n.

# Two of one day may cost the same: whoever has said so isn't asked again when he corrects something else.
keys Ctrl+S
press Salva così
see Salvato
close
open 12/B
press Modifica
fill Data: 21/03/2026
keys Ctrl+S
see Salvat

# Zeros alone say nothing about another year, or another supplier.
keys Ctrl+N
do invoice: 012
fill Data documento: 30/12/2025
do amount: 1200
see Salvato
do invoice: 012
fill Cliente/fornitore: F00004
fill Data documento: 10/03/2026
do amount: 1200
see Salvato

# Nor is his credit note taken off its invoice twice.
steps credit note
    fill Data: 20/03/2026
    fill Causale: NCAF
    fill Cliente/fornitore: F00004
    fill Documento n.: #
    fill Data documento: 18/03/2026
    fill Partita: 26012
    do amount: 100
do credit note: 7
see Salvato
do credit note: 7/NC
see già registrato il documento 7, dello stesso giorno e dello stesso importo
keys Return
focus Documento n.
