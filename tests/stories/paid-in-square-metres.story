# She has paid 43 square metres, and fetches the 30 boxes in which they come: 43,2. Nobody invoices the rest.
steps shut
    choose Archivi > Chiudi tutte le finestre
steps fetch
    do shut
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: GRES
    fill-cell 1 U.m.: SC
    fill-cell 1 Quantità: 30
    fill-cell 2 Articolo: COLLA
    fill-cell 2 Quantità: 5
    keys Ctrl+S
    keys Return
steps invoice
    do shut
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill Causale: RIT
    fill-cell 1 Articolo: GRES
    fill-cell 1 Quantità: 43
    fill-cell 2 Articolo: COLLA
    fill-cell 2 Quantità: 5
    keys F9 Return Return Escape
    see Da ritirare
today 07/09/2026
begin in emilia
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: GRES
fill Descrizione: Gres grigio 60x60
fill Unità di misura: MQ
fill Seconda unità: SC
fill Che contiene: 1,44
fill Prezzo: 25
keys Ctrl+S
see Salvat
keys Ctrl+N
fill Codice: COLLA
fill Descrizione: Colla per gres
fill Unità di misura: SC
fill Prezzo: 12
keys Ctrl+S
see Salvat
do shut
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: GRES
fill-cell 1 U.m.: SC
fill-cell 1 Quantità: 100
fill-cell 1 Valore unitario: 18
keys Ctrl+S
see Salvat
do invoice
do fetch
see più di quanto ha pagato: 0,2 MQ GRES
picture boxes
press Lascia al cliente
see Salvat

# Corrected later, the note still is that of the invoice.
press Modifica
fill Data: 08/09/2026
keys Ctrl+S
see Salvat
do shut
choose Vendite > Documenti di vendita
rows 2

# Nothing of it is committed, and what she was given isn't charged the next time, also if that note is corrected after she has paid others: a sack of glue stayed here. Who wants it paid gets a note for it.
choose Magazzino > Articoli
open GRES
field Impegnato: 0
do invoice
do shut
choose Vendite > Documenti di vendita
open DT
press Modifica
fill-cell 2 Quantità: 4
keys Ctrl+S
see Salvat
do fetch
see più di quanto ha pagato: 0,2 MQ GRES
press Fattura a parte
see Qui resta: 0,2 MQ GRES
keys Return
see Salvat
do shut
choose Vendite > Documenti di vendita
rows 5
do shut
choose Magazzino > Articoli
open GRES
field Giacenza: 57,6
