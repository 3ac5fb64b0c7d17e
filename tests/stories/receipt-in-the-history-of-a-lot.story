# Receipts and invoices count apart. Where a lot went, and what the stock lists say, names the receipt as one: it bore the number of another customer's invoice.
today 31/03/2026
steps sell by
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: VINO
    fill-cell 1 Quantità: 6
    press Assegna lotti
    keys F9 Return Return Escape
    see Confermato
    choose Archivi > Chiudi tutte le finestre
begin in receipts
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
choose Archivi > Chiudi tutte le finestre
make file articoli.csv: Codice|Descrizione|UM|IVA|Prezzo di vendita|Gestione lotti;VINO|Sangiovese|BT|22|8|Sì
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: VINO
fill-cell 1 Quantità: 60
fill-cell 1 Valore unitario: 3
press Lotti…
type L1
keys Return Ctrl+S
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
do sell by: RF
do sell by: FT
choose Magazzino > Lotti
open L1
press Scheda
printed Ric. 1 del 31/03/2026
printed Fattura 1 del 31/03/2026
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Giornale di magazzino
press Stampa
press Avvia
printed VEN | Ric. 1 | C00002
printed VEN | Fatt. 1 | C00002
