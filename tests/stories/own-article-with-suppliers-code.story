# An article of our own has no supplier, and an alternative code that is also the supplier's for something else.
steps take file
    choose Magazzino > Aggiornamenti del fornitore
    pick Da dove: Un file che scelgo
    file ~/#
    press Aggiorna
    press Avvia
    close
    press Avvia
    keys Return
    close
    close
today 05/01/2026
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: VITE
fill Descrizione: Montaggio scaffale
fill Prezzo: 45
press Altri dati
fill Codice alternativo: 1001
press Salva
close
close
make file v.txt: VLMN;Codice|Alt|Barre|Breve|Descrizione|Estesa|UM|Cat|Listino|Sconto|Prod|Forn|Tipo|Blocco|;|1001|8001234500011|Cartella|Cartella ad anelli||PZ||4,00|25||F00004|0||
do take file: v.txt
choose Magazzino > Articoli
open VITE
field Descrizione: Montaggio scaffale
field Prezzo: 45,00
close
close

# Of the service's own changes none has come yet.
choose Magazzino > Aggiornamenti del fornitore
field Che cosa: Tutto il catalogo
quit
