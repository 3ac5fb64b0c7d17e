# A credit note is typed with the serial number on the label. Norvo asks about one that this customer hasn't got, for it would be here twice.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: INV
    fill-cell 1 Quantità: 1
steps number
    press Lotti…
    type #
    keys Return
    fill-cell 1 Quantità: 1
    keys Ctrl+S
steps issue
    keys F9 Return Return Escape
    see Confermato
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
do show: Magazzino > Articoli
keys Ctrl+N
fill Codice: INV
fill Descrizione: Saldatrice
fill Unità di misura: PZ
fill Prezzo: 1450
pick Gestione lotti: Sì
keys Ctrl+S
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 2
fill-cell 1 Valore unitario: 900
press Lotti…
type s101
keys Return
fill-cell 1 Quantità: 1
fill-cell 2 Lotto o matricola: S102
fill-cell 2 Quantità: 1
keys Ctrl+S
keys Ctrl+S
see Salvato
do sell: FT
do number: s101
do issue

# The one that he has, typed on two rows
do sell: NC
do number: s101
fill-cell 2 Articolo: INV
fill-cell 2 Quantità: 1
do number: s101
keys Ctrl+S
see non risulta avere S101
keys Escape Escape
press Abbandona

do sell: NC
do number: s102
keys Ctrl+S
see non risulta avere S102: controlla il lotto o la matricola
picture credited-serial-number
keys Escape
to-cell 1 Quantità
press Lotti…
keys Ctrl+E
type s101
keys Return
fill-cell 1 Quantità: 1
keys Ctrl+S
keys Ctrl+S
see Salvat
do issue

# It is back already.
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: RESC
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
do number: s101
keys Ctrl+S
see non risulta avere S101
