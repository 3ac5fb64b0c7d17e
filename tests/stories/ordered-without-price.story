# What an order or a trial says nothing of stays as it is on the invoice: the price, where they have none, and due dates that were typed.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: #
    fill Tipo: FT
    fill Pagamento: P7
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
begin in counter
choose Contabilità > Condizioni di pagamento
keys Ctrl+N
fill Codice: P7
fill Descrizione: A giorni scelti
pick Pagamento: Ricevuta bancaria
fill Numero di rate: 2
pick Rate: A giorni indicati
keys Ctrl+S
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill Pagamento: P7
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 0
keys F9
press Continua
keys Return Escape
see Confermato
do sell: C00002
press Scadenze
fill-cell 1 Scadenza: 15/05/2026
fill-cell 2 Scadenza: 20/07/2026
press Righe
keys Ctrl+S
row 1: Ordinata MAC
keys Return
see Salvato
cell 1 Prezzo: 190,00
press Scadenze
cell 1 Scadenza: 15/05/2026
cell 2 Scadenza: 20/07/2026

# So do typed amounts, while they are what is owed.
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill Pagamento: P7
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Escape
see Confermato
do sell: C00002
press Scadenze
fill-cell 1 Importo: 100
fill-cell 2 Importo: 131,80
press Righe
keys Ctrl+S
row 1: Ordinata MAC
keys Return
press Salva così
see Salvato
press Scadenze
cell 1 Importo: 100,00
cell 2 Importo: 131,80

do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 0
keys F9 Return Return Escape
see Confermato
do sell: C00001
keys Ctrl+S
row 1: In prova da lui MAC
keys Return
press Salva così
see Salvato
cell 1 Prezzo: 190,00

# A load keeps the cost that was proposed, too: the supplier's invoice will tell the price.
do show: Magazzino > Articoli
open MAC
press Modifica
press Acquisto
fill Fornitore: F00004
fill Prezzo di acquisto: 100
keys Ctrl+S
do show: Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 0
keys F9 Return Return Escape
see Confermato
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Ordinata MAC
keys Return
see Salvato
do show: Magazzino > Movimenti di magazzino
open ACQ
cell 1 Valore unitario: 100,00
