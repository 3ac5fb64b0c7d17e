# A maker's new list has this year's articles at the end, behind all that the shop has already. They come in at once if we want them.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.csv
    press Importa
today 02/02/2026
begin in preset
make file fornitori.csv: Codice|Ragione sociale;F00041|Rubinetti Veneto S.r.l.
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/fornitori.csv
press Importa
press Avvia
keys Return
make file listino rubinetti veneto 2025.csv: Codice|Descrizione|Listino|Sconto
add lines listino rubinetti veneto 2025.csv 60: R#|Rubinetto #|50|45
do take in: listino rubinetti veneto 2025
field Fornitore: F00041
press Continua
press Avvia
see Schede nuove: 60, cambiate: 0
keys Return

make file listino rubinetti veneto 2026.csv: Codice|Descrizione|Listino|Sconto
add lines listino rubinetti veneto 2026.csv 61: R#|Rubinetto #|52|45
do take in: listino rubinetti veneto 2026
field Fornitore: F00041
pick Aggiungi gli articoli nuovi: Sì
press Continua
press Avvia
see Schede nuove: 1, cambiate: 60
