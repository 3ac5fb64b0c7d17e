# A distributor's list names an article that the shop hasn't got. Its refusal says how it comes in, and the lines that stayed out may be brought again so.
today 02/03/2026
begin in counter
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file #
    press Importa
choose Magazzino > Articoli
open MAC
press Modifica
fill Codice a barre: 8001000000015
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
make file Listino Padano.txt: Codice|EAN|Descrizione|Prezzo;P1|8001000000015|MACINACAFFE|95;P2|8001000000022|LATTIERA|12
do take in: ~/Listino Padano.txt
fill Fornitore: F00004
pick Aggiungi gli articoli nuovi: No
press Continua
press Avvia
see Schede importate: 1, Errori: 1
see Se è nuovo, importa di nuovo questa riga con «Aggiungi gli articoli nuovi»
keys Return
do take in: *.err
pick Aggiungi gli articoli nuovi: Sì
press Continua
press Avvia
see Schede nuove: 1
keys Return
