# A customer has another bank since the middle of the month: his open notes and orders, and the receipts that haven't left,
# follow it if the office wants that.
today 31/03/2026
begin in counter
steps note
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00001
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
    see Confermato
    choose Archivi > Chiudi tutte le finestre
steps delivery
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00001
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 5
    keys F9
    open Altra merce
    keys Return Return Escape
    see Da fatturare
    choose Archivi > Chiudi tutte le finestre
do note: FT
do delivery
choose Archivi > Clienti e fornitori
open Bar Aurora
press Modifica
press Condizioni
fill Banca: B00001
keys Ctrl+S
see documenti da confermare o da fatturare 1, ordini aperti 1, effetti non ancora in banca 2
press Metti la nuova
see Salvato
choose Archivi > Chiudi tutte le finestre
do delivery
choose Archivi > Clienti e fornitori
open Bar Aurora
press Modifica
press Condizioni
fill Pagamento: RB90FM
keys Ctrl+S
see Pagamento di prima in: documenti da confermare o da fatturare 2, ordini aperti 1
press Modifica
press Condizioni
fill Pagamento: RB3060
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill Nostra banca: BANCA
file ~/riba.txt
press Stampa
press Avvia
press Segna
not printed Cassa Padana
choose Archivi > Chiudi tutte le finestre

# an invoice's own receipts follow it, too
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 4
keys F9
open Altra merce
keys Return Return Escape
press Modifica
press Scadenze
fill Banca: B00002
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
open 54,90
field Banca: B00002
choose Archivi > Chiudi tutte le finestre

# a supplier's open order names his, too
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open F00004
press Modifica
press Condizioni
fill Banca: B00001
keys Ctrl+S
press Continua
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
open Padano
press Fornitore
field Banca: B00001
