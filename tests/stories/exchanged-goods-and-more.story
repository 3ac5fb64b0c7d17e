# Who exchanges goods isn't charged for the collection of nothing. Other goods on that delivery note whose price was forgotten still wait for it.
today 31/03/2026
steps exchange
    keys Ctrl+N
    fill Tipo: DT
    fill Data: 10/03/2026
    fill Cliente: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    fill-cell 2 Articolo: MAC
    fill-cell 2 Quantità: -1
steps invoicing
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Fatturazione differita e stampa in serie
    fill Data delle fatture: 31/03/2026
    press Stampa
begin in counter
choose Contabilità > Codici fissi
pick Pagina: Effetti
press Modifica
fill Ricevute bancarie: 2,50
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Bar Aurora
press Modifica
press Condizioni
pick Addebito spese: Sì
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: BOL
fill Descrizione: Bollitore
pick A magazzino: No
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do exchange: C00001
field Totale: 6,10
keys F9 Return Return Escape
do invoicing
see Non serve una fattura
press Continua
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do exchange: C00002
fill-cell 3 Articolo: BOL
fill-cell 3 Quantità: 2
keys F9 Return Return Escape
do invoicing
see righe senza prezzo
not see Non serve una fattura
