# A firm goes on in a clean archive: cards come with their stock and balances, then the movements and entries that
# made them, in any order. Nothing counts twice, and the stock is as it was at each step, verified or not.
steps out
    choose Manutenzione > Esporta…
    pick Archivio: #
    press Esporta
    press Avvia
    keys Return
    close

steps bring
    choose Manutenzione > Importa…
    pick Archivio: #
    press Importa
    press Avvia

today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
file ~/banche.txt
do out: Banche
file ~/nostre.txt
do out: Banche dell'azienda
file ~/articoli.txt
do out: Articoli
file ~/movimenti.txt
do out: Movimenti di magazzino
file ~/documenti.txt
do out: Documenti di vendita
file ~/clienti.txt
do out: Clienti e fornitori
file ~/prima.txt
do out: Prima nota

at anna
begin in preset
file ~/../banche.txt
do bring: Banche
keys Return
close
file ~/../nostre.txt
do bring: Banche dell'azienda
keys Return
close
file ~/../clienti.txt
do bring: Clienti e fornitori
press Importa tutto
keys Return
close
file ~/../articoli.txt
do bring: Articoli
press Importa tutto
keys Return
close
choose Magazzino > Verifica delle giacenze
pick Correggi le schede degli articoli che differiscono: Sì
press Verifica
press Avvia
printed Nessuna differenza: le giacenze corrispondono ai movimenti.
close
close
file ~/../prima.txt
do bring: Prima nota
keys Return
close
file ~/../documenti.txt
do bring: Documenti di vendita
keys Return
close
choose Magazzino > Articoli
row 1: MAC Macinacaffè PZ 190,00 22 4
row 3: TAZ Tazzine CF 22,50 22 70
choose Archivi > Chiudi tutte le finestre
file ~/../movimenti.txt
do bring: Movimenti di magazzino
keys Return
close
choose Magazzino > Articoli
row 1: MAC Macinacaffè PZ 190,00 22 4
row 3: TAZ Tazzine CF 22,50 22 70
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open C00001
press Contabilità
field Esercizio in lavorazione/Saldo: 463,60
field Partite aperte: 463,60
