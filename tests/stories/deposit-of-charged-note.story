# The deposit of an order goes with its delivery note into the invoice that charges the note, and comes off once: the order's other
# goods have none of it.
today 31/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps take order as
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    open Gabbiano
    keys F6
    press Evadi
    fill Tipo: #
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
press Spese e acconti
fill Caparra: 200
keys F9 Return Escape
see Confermato
do take order as: DT
fill-cell 1 Quantità: 2
press Spese e acconti
field Caparra: 200,00
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Impianto a corpo
fill-cell 1 Quantità: 1
fill-cell 1 IVA: 22
fill-cell 1 Prezzo: 1000
keys Ctrl+S
see Fa parte di questo lavoro
press Sì
see Salvat
press Spese e acconti
field Caparra: 200,00

# So does what he has paid to the carrier of such a note.
do new: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
press Spese e acconti
fill Contrassegno: 50
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Bar a corpo
fill-cell 1 Quantità: 1
fill-cell 1 IVA: 22
fill-cell 1 Prezzo: 1000
keys Ctrl+S
see Fa parte di questo lavoro
press Sì
see Salvat
press Spese e acconti
field Caparra: 50,00

do take order as: DT
press Spese e acconti
field Caparra:
keys F9 Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Fattura differita
press Spese e acconti
field Caparra:
