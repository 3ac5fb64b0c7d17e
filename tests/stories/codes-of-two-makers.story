# Two makers number their goods alike. The second one's list names him: his washbasin's price isn't that of the first one's tap.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.csv
    press Importa
today 02/02/2026
begin in preset
make file fornitori.csv: Codice|Ragione sociale;F00041|Rubinetti Veneto S.r.l.;F00042|Ceramiche Lazio
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/fornitori.csv
press Importa
press Avvia
keys Return
make file listino rubinetti veneto.csv: Codice|Descrizione|Listino|Sconto;1007|Rubinetto|50|45;1008|Miscelatore|80|45
do take in: listino rubinetti veneto
field Fornitore: F00041
press Continua
press Avvia
see Schede nuove: 2
keys Return
make file listino ceramiche lazio.csv: Codice|Descrizione|Listino|Sconto;1007|Lavabo|200|40;7001|Vaso|150|40;7002|Bidet|140|40
do take in: listino ceramiche lazio
field Fornitore: F00042
press Continua
press Avvia
see Schede importate: 0, Errori: 3
press Chiudi
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open 1007
field Prezzo: 50,00
