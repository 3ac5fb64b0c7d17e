# Paid goods were fetched before the shelf is counted. The invoice is deleted afterwards: what was counted is still there.
today 30/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 5
    keys Ctrl+S
begin in counter
choose Magazzino > Articoli
do sell: FT
see Salvato
do sell: DT
row 1: Di una bozza di fattura
keys Return
see Salvato
quit
today 31/03/2026
start again COUNTER
choose Magazzino > Inventario fisico
press Conteggi
fill-cell 2 Contato: 60
keys Ctrl+S
pick Registra le rettifiche: Sì
press Stampa
press Avvia
press Registra
see Articoli rettificati: 1
keys Return
do show: Vendite > Documenti di vendita
open FT
close
press Elimina
press Elimina
do show: Magazzino > Articoli
open TAZ
field Giacenza: 60
