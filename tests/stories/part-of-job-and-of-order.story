# Who says that an invoice charges the parts of a job isn't asked about an order, too; the next draft's advance is.
today 31/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps in words
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 900
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 100
keys F9 Return Escape
see Confermato
do new: FT
do in words: #
fill-cell 1 Descrizione: Acconto lavori
keys Ctrl+S
see Salvat
do new: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Da fatturare
do new: FT
do in words: #
fill-cell 1 Descrizione: Quota 50% lavori
keys F9
see Fa parte di questo lavoro?
press Sì
not see Fattura una parte
keys Return Return Escape
see Confermato
press Precedente
press Precedente
keys F9
see È l'acconto dell'ordine
