# A firm moves in while its last year is still open. Its stock comes along with the articles, also into an archive that
# has only the new year, and counts once when last year's movements follow.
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
steps open the new year
    choose Manutenzione > Apri un nuovo esercizio…
    press Procedi
    press Avvia
    see Il nuovo esercizio è aperto
    keys Return

today 31/12/2026
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: CUC
fill Descrizione: Cucchiaini
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: CUC
fill-cell 1 Quantità: 10
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
file ~/articoli.txt
do out: Articoli
file ~/movimenti.txt
do out: Movimenti di magazzino
quit

at anna
today 15/01/2027
begin in preset
do open the new year
file ~/../articoli.txt
do bring: Articoli
press Importa tutto
keys Return
close
file ~/../movimenti.txt
do bring: Movimenti di magazzino
see Schede importate: 2, Errori: 0
keys Return
close
choose Magazzino > Articoli
row 1: CUC Cucchiaini 10
row 2: MAC Macinacaffè 6
choose Archivi > Cambia esercizio
choose Magazzino > Articoli
row 1: CUC Cucchiaini 10
quit

at server
start again COUNTER
do open the new year
file ~/articoli.txt
do out: Articoli
at anna
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: NUOVO
press Avanti
press Avanti
press Avanti
press Conferma
file ~/../articoli.txt
do bring: Articoli
press Importa tutto
keys Return
close
choose Magazzino > Articoli
row 1: CUC Cucchiaini 10
row 2: MAC Macinacaffè 6
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Verifica delle giacenze
press Verifica
press Avvia
printed Nessuna differenza: le giacenze corrispondono ai movimenti.
