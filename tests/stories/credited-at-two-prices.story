# A month's invoice has one article at two prices: whatever discount its customer has by now, each piece is credited at what it cost.
today 20/03/2026
steps deliver
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00001
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
    see Da fatturare
begin in counter
do deliver
choose Magazzino > Articoli
open MAC
press Modifica
fill Prezzo: 250
keys Ctrl+S
see Salvato
do deliver
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 20/03/2026
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
press Condizioni
fill Sconto: S2
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys End Return
see Fattura 1
keys Ctrl+D
fill Tipo: NC
fill Cliente: C00001
field Sconto:
field Imponibile: 440,00
cell 2 Prezzo: 190,00
cell 4 Prezzo: 250,00

# Who types another one means it
fill Sconto: 40
field Imponibile: 264,00
fill Sconto:
field Imponibile: 440,00
cell 2 Prezzo: 190,00
cell 4 Prezzo: 250,00

# What is typed over another article costs what a new row does.
fill-cell 2 Articolo: TAZ
fill-cell 2 Articolo: MAC
cell 2 Prezzo: 250,00

# A price that was typed is compared with the nearest of the two.
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 190
keys Ctrl+S
see Salvato
