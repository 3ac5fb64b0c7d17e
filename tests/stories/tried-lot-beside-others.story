# He keeps what he has on trial, and its lot is typed, beside goods whose lots aren't yet: those are asked for, and the others go apart.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in stockroom
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: LIE
fill Descrizione: Lievito
fill Unità di misura: PZ
fill Prezzo: 5
pick Gestione lotti: Sì
keys Ctrl+S
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 10
press Lotti…
type a1
keys Return
fill-cell 1 Scadenza: 20/12/2026
keys Ctrl+S
fill-cell 2 Articolo: LIE
fill-cell 2 Quantità: 5
press Lotti…
type b1
keys Return
fill-cell 1 Scadenza: 20/12/2026
keys Ctrl+S
keys Ctrl+S
see Salvato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Causale: VIS
fill Cliente: C00002
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 4
press Lotti…
type a1
keys Return
keys Ctrl+S
keys F9 Return Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: LIE
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: CAF
fill-cell 2 Quantità: 4
press Lotti…
type a1
keys Return
keys Ctrl+S
keys Ctrl+S
row 1: In prova da lui
keys Return
see Da un altro deposito: 4 CAF
keys Return
see I lotti non corrispondono alla quantità

# Once they are given he isn't asked again which goods those were, nor told.
keys Return
to-cell 1 Quantità
keys Shift+F3
keys Ctrl+S
see Salvat
do show: Magazzino > Lotti
see CAF A1 20/12/2026 6
see LIE B1 20/12/2026 4

# With the customer corrected in between, he is asked and told about the other one's.
steps lend to
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Causale: VIS
    fill Cliente: #
    fill-cell 1 Articolo: CAF
    fill-cell 1 Quantità: 2
    press Lotti…
    type a1
    keys Return
    keys Ctrl+S
    keys F9 Return Return Escape
    see Confermato
steps it is his
    keys Ctrl+S
    row 1: In prova da lui
    keys Return
    see Da un altro deposito: 2 CAF
    keys Return
do lend to: C00001
do lend to: C00002
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill-cell 1 Articolo: LIE
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: CAF
fill-cell 2 Quantità: 2
press Lotti…
type a1
keys Return Ctrl+S
do it is his
see I lotti non corrispondono alla quantità
keys Return
to-cell 1 Quantità
keys Shift+F3
fill Cliente: C00002
do it is his
see Salvat
