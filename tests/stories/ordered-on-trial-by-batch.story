# A customer orders what he has on trial, and the batch of deliveries takes another one from the shelf. Its end says so, and whoever confirms the draft is asked once which one he keeps.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Escape
see Confermato
do show: Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
press Evadi
press Avvia
see già in prova: 1.
picture batch-of-goods-on-trial
keys Return
do show: Vendite > Documenti di vendita
open Da confermare
keys F9
rows 2
row 1: In prova da lui MAC, nel deposito 05
row 2: Altra merce
keys Escape
not see Confermato
keys F9 Return Return Return Escape
see Da fatturare
do show: Magazzino > Articoli
open MAC
press Depositi
cell 1 Quantità: 5
cell 5 Quantità:
