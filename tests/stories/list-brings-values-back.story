# A variation of the prices was run by mistake: the firm's own list, or the one that it exported before, puts them back once the person says so. Return leaves what the desk has.
steps bring
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.txt
    press Importa
    press Avvia
steps vary
    choose Magazzino > Variazione dei prezzi
    pick Prezzo: Di vendita
    fill Variazione: 70
    press Varia
    press Avvia
    see Prezzi variati
    keys Return
    close
steps price
    keys Return
    close
    choose Magazzino > Articoli
    row 2: #
    close
today 31/03/2026
begin in counter
make file prezzi.txt: Codice|Descrizione|Prezzo;MAC|Macinacaffè|195,00;TAZ|Tazzine|23,00;ZUC|Zucchero|27,00
do bring: prezzi
do price: MAC 195,00
do vary
make file prezzi.txt: Codice|Descrizione|Prezzo;MAC|Macinacaffè|195,00;TAZ|Tazzine da tè|23,00;ZUC|Zucchero|27,00
do bring: prezzi
see Schede cambiate qui nel frattempo, e non nel file: 3 (MAC, TAZ, ZUC)
keys Return
see Schede importate: 1, Errori: 0
see Cambiate qui nel frattempo, e non nel file: 2. Restano come sono qui.
do price: MAC 331,50
do bring: prezzi
press Riporta i valori del file
see Schede importate: 3, Errori: 0
not see Restano come sono qui
do price: MAC 195,00
do bring: prezzi
see Schede importate: 0, Errori: 0
do price: MAC 195,00

choose Manutenzione > Esporta…
pick Archivio: Articoli
file ~/prima.txt
press Esporta
press Avvia
keys Return
close
do vary
do bring: prima
press Riporta i valori del file
see Errori: 0
do price: MAC 195,00
do bring: prima
not see Vuoi
do price: MAC 195,00
