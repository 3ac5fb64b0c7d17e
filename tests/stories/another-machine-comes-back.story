# A machine is lent, and another number is typed as it comes back: Norvo says that the customer hasn't got that one, or not in that deposit.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps number
    press Lotti…
    type #
    keys Return
    fill-cell 1 Quantità: 1
    keys Ctrl+S
steps correct
    press Lotti…
    fill-cell 1 Lotto o matricola: #
    fill-cell 1 Quantità: 1
    keys Ctrl+S
    keys Ctrl+S
    see Salvato
steps give
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill Causale: #
    fill-cell 1 Articolo: INV
    fill-cell 1 Quantità: 1
steps comes back
    do show: Magazzino > Movimenti di magazzino
    keys Ctrl+N
    pick Tipo: Tra depositi
    fill Causale: VIS
    fill Cliente/fornitore: C00002
    fill Dal deposito: #
    fill Al deposito: 01
    fill-cell 1 Articolo: INV
    fill-cell 1 Quantità: 1
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
pick Gli articoli hanno: matricole
pick Nei documenti si stampano: sotto le righe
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

do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
do number: s101
keys F9 Return Return Escape
see Confermato

do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: RESC
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
do number: s102
keys Ctrl+S
row 1: Nostra, che torna INV, nel deposito 05
keys Return
keys Ctrl+S
see non risulta avere S102
keys Return
not see Salvato
do correct: S101

# He has one on trial and works on the other: each comes back from its own deposit.
do give: VIS
do number: s101
keys F9 Return Return Escape
see Confermato
do give: LAV
do number: s102
keys F9 Return Return Escape
see Confermato
do comes back: 05
do number: s102
keys Ctrl+S
see non risulta avere S102
keys Return
do correct: S101
do comes back: 04
do number: s101
keys Ctrl+S
see non risulta avere S101
keys Return
do correct: S102

# Another warehouse has a deposit of that name, too: his machine there isn't the one from here.
quit
second warehouse in EMILIA: Modena
start again EMILIA
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill Magazzino: 02
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
fill-cell 1 Valore unitario: 900
do number: s201
keys Ctrl+S
see Salvato
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Tra depositi
fill Causale: VIS
fill Cliente/fornitore: C00002
fill Magazzino: 02
fill-cell 1 Articolo: INV
fill-cell 1 Quantità: 1
do number: s201
keys Ctrl+S
see Salvato
do give: VIS
do number: s101
keys F9 Return Return Escape
see Confermato
do comes back: 05
fill Magazzino: 02
fill-cell 1 Quantità: 1
do number: s101
keys Ctrl+S
see non risulta avere S101
keys Return
do correct: S201
do comes back: 05
do number: s101
keys Ctrl+S
see La stessa merce è già nel movimento
press Salva così
see Salvato
