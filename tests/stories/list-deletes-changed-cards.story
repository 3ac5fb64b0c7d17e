# A list of what is to be deleted finds cards that were changed here since it left: the person says whether they go, too. Return leaves them.
steps export
    choose Manutenzione > Esporta…
    pick Archivio: #
    file ~/vecchi.csv
    press Esporta
    press Avvia
    keys Return
    close
steps delete
    choose Manutenzione > Importa…
    pick Archivio: #
    pick Elimina le schede che il file elenca: Sì
    file ~/vecchi.csv
    press Importa
    keys Tab Return
    press Avvia
steps price
    choose Magazzino > Articoli
    open #
    press Modifica
    fill Prezzo: 197
    keys Ctrl+S
    choose Archivi > Chiudi tutte le finestre
today 31/03/2026
begin in counter
do export: Articoli
do price: Macinacaffè
do delete: Articoli
see MAC · Prezzo: 197,00
keys Return
see Schede eliminate: 3, Errori: 0
see Cambiate qui nel frattempo, e non nel file: 1. Restano come sono qui.
keys Return
close
do delete: Articoli
press Elimina lo stesso
see Schede eliminate
not see Restano come sono qui
