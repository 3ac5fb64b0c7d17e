# A third of ordered work is charged, and the year's movements are consolidated: the rest is still an amount, not 0,67 hours.
today 20/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Magazzino > Articoli
open POSA
press Modifica
fill Conto vendite: 40.01.001
keys Ctrl+S
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 100000
keys F9 Return Escape
see Confermato
keys F6 Return
fill Tipo: FT
fill-cell 1 Prezzo: 33333,33
keys Ctrl+S
press È una parte
see Salvat
keys F9 Return Return Escape
see Fattura 1
quit

today 31/03/2026
start again COUNTER
choose Magazzino > Schede degli articoli
pick Tipo di stampa: Definitiva
press Stampa
keys Shift+Ctrl+Return
press OK
press Rendi definitiva
do show: Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
see Documenti eliminati: 1
keys Return
do show: Magazzino > Consolidamento delle giacenze
press Consolida
press Avvia
see Movimenti consolidati
keys Return
do show: Ordini > Ordini clienti
open Gabbiano
keys F6 Return
fill Tipo: FT
cell 1 Quantità: 1
cell 1 Prezzo: 66.666,67
fill-cell 1 Prezzo: 50000
keys Ctrl+S
see restano da fatturare 66.666,67, e qui sono 50.000
