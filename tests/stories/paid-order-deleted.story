# Grinders are ordered at 150, with 200 paid down, invoiced and fetched. The draft invoice can't leave their delivery note behind: it would be invoiced at the list price, and without the 200.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps new
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps remove
    do show: Vendite > Documenti di vendita
    open #
    close
    press Elimina
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Prezzo: 150
press Spese e acconti
fill Caparra: 200
keys F9 Return Escape
do new: FT
fill Causale: RIT
fill Da ordine n.: 1
keys Ctrl+S
see Salvat
do new: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys Ctrl+S
see da ritirare
keys Return
see Salvat
keys F9 Return Return Escape
do remove: Da confermare
see Il cliente ha già ritirato merce ordinata di questa fattura: elimina prima il DdT
picture refused
keys Return

# Nor can it go to somebody else.
open Da confermare
press Modifica
fill Cliente: C00001
press Continua
keys Ctrl+S
see Il cliente ha già ritirato merce ordinata di questa fattura
keys Return Escape
press Abbandona

# Without the note it can be deleted, and the order is delivered as it was agreed.
do remove: DT 1
press Elimina
do remove: Da confermare
press Elimina
do new: DT
fill Da ordine n.: 1
cell 1 Prezzo: 150,00
press Spese e acconti
field Caparra: 200,00
