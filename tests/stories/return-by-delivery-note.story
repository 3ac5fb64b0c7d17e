# What came back with a delivery note comes off the month's invoice. A credit note for it would give the money back twice, and take the goods in twice.
today 20/03/2026
steps bring back
    keys Ctrl+N
    fill Tipo: DT
    fill Data: 10/03/2026
    fill Cliente: C00001
    fill Causale: #
steps credit the note
    see Da fatturare
    keys Ctrl+D
    fill Tipo: NC
    fill Data: 20/03/2026
    keys Ctrl+S
    see è ancora da fatturare, e la sua fattura toglie già questa merce
    keys Return
    keys Escape
    press Abbandona
steps no invoice
    press Modifica
    press Cliente
    pick Da fatturare: No
    press Righe
    keys Ctrl+S
    see Salvato
steps credit
    keys Ctrl+N
    fill Tipo: NC
    fill Cliente: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys Ctrl+S
steps stock
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open MAC
    field Giacenza: #

# Below zero on an ordinary note
begin in counter
choose Vendite > Documenti di vendita
do bring back: VEN
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: -1
keys F9 Return Return Escape
do credit the note
do no invoice
keys Escape
do credit: C00001
see ha già reso MAC: è nel movimento
keys Return
fill Causale:
keys Ctrl+S
see Salvato
do stock: 7

# With the causal of returns, and typed afresh, also after the invoice has taken it off
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do bring back: RESC
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return
see serve una nota di credito
keys Escape
press Modifica
press Cliente
pick Da fatturare: Sì
press Righe
keys F9 Return
see la prossima fattura toglie la merce resa
keys Return Escape
do credit the note
do credit: C00002
see è ancora da fatturare
press Accredita altra merce
see ha già reso MAC
keys Return
keys Escape
press Abbandona
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 20/03/2026
press Stampa
press Continua
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do credit: C00002
see viene accreditata due volte
press Salva così
see Salvato

# A note that sells other goods beside it stays to be invoiced.
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: -1
keys F9
open Altra merce
press Salva così
keys Return Return Escape
do credit: C00001
see toglie già questa merce. Vuoi accreditare altra merce?
keys Return
