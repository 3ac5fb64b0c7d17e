# A customer takes the same goods each week, and on some days with two drivers: nobody is asked which they are, neither before the month's invoice nor after it.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps deliver
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Data: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 1
    fill-cell 2 Articolo: POSA
    fill-cell 2 Quantità: 1
    to-cell 2 Quantità
    keys F8
    fill Conto: 40.01.001
    keys Return
    keys Ctrl+S
    see Salvato
    keys F9 Return Return Escape
    see Da fatturare
begin in counter
choose Vendite > Documenti di vendita
do deliver: 10/03/2026
do deliver: 17/03/2026
do deliver: 17/03/2026
do show: Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 3
press OK
do deliver: 31/03/2026
# Last week's note, copied
keys Ctrl+D
keys F9 Return Return Escape
see Da fatturare
# Another article is sold at once, with the same service.
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: POSA
fill-cell 2 Quantità: 1
keys Ctrl+S
see Salvato
