# A consultant has cards for advances, his pension contribution and the tax that is withheld. An invoice in advance that is made of them comes off the work, too: the customer was asked for it twice.
today 31/03/2026
steps card
    fill Codice: #
    pick A magazzino: No
steps fee
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: #
steps contribution
    fill-cell 2 Articolo: CASSA
    fill-cell 2 Quantità: 1
    fill-cell 2 Prezzo: #
steps withheld
    fill-cell 3 Articolo: RIT
    fill-cell 3 Quantità: -1
    fill-cell 3 Prezzo: #
steps documents
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: #
begin in emilia
choose Magazzino > Articoli
keys Ctrl+N
do card: CASSA
fill Descrizione: Contributo Inarcassa 4%
keys Ctrl+S
do card: RIT
fill Descrizione: Ritenuta d'acconto 20%
fill IVA: N1
keys Ctrl+S
do card: ACC
fill Descrizione: Acconto progetto
keys Ctrl+S
do card: PROG
fill Descrizione: Progetto
keys Ctrl+S
see Salvat

do documents: C00002
fill-cell 1 Articolo: ACC
do fee: 12000
do contribution: 480
do withheld: 2400
keys F9 Return Return Escape
see Confermato
do documents: C00002
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Progetto
do fee: 40000
do contribution: 1600
do withheld: 5600
keys Ctrl+S
see L'acconto della fattura 1 del 31/03/2026 è ancora da scalare
press Sì
see Salvat
field Totale: 29.926,40

# Where it was ordered, the advance is the order's, and delivers nothing of it.
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: PROG
do fee: 40000
do contribution: 1600
keys F9 Return Escape
see Confermato
do documents: C00001
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Acconto progetto
do fee: 12000
do contribution: 480
do withheld: 2400
keys F9
see È l'acconto dell'ordine 1
keys Return Return Return Escape
see L'acconto è segnato nell'ordine 1
