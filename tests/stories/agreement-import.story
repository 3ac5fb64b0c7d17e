# A supplier's file takes the place of an agreement's rows; what it couldn't take is listed.
today 31/03/2026
begin in counter
make file altro.txt: Listino;T1|5
# A spreadsheet has put its mark of UTF-8 before the first word; it can't be seen here.
make file gara.txt: ﻿ACQD;T1|120|10,50|15;X9|1|2|3
choose Magazzino > Articoli
open TAZ
press Modifica
press Altri dati
fill Codice alternativo: T1
keys Ctrl+S
close
close

choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: GARA26
fill-cell 1 Articolo: ZUC
keys Ctrl+S
keys Escape
open GARA26
grey Importa…
press Modifica
file ~/altro.txt
press Importa…
see Questo non è un file valido per un accordo quadro!
keys Return
cell 1 Articolo: ZUC

file ~/gara.txt
press Importa…
press Avvia
see Righe importate: 1.
keys Return
printed Non modificato | GARA26 | X9
picture of page import-report
close
cell 1 Articolo: TAZ
cell 1 Quantità: 120
cell 1 Acquisto: 10,50
cell 1 Vendita: 15,00
keys Escape Escape
close
choose Magazzino > Articoli
open ZUC
press Modifica
press Altri dati
fill Codice alternativo: Z1
keys Ctrl+S
see Salvato
quit

# An article that can't be read any more is still agreed
damage in COUNTER: DBMG TAZ
make file gara.txt: ACQD;T1|5|10|15;Z1|2|14|21;|1|2|3
start again COUNTER
keys Return
choose Vendite > Accordi quadro
open GARA26
press Modifica
file ~/gara.txt
press Importa…
press Avvia
see Righe importate: 1.
keys Return
close
cell 1 Articolo: TAZ
cell 1 Vendita: 15,00
cell 2 Articolo: ZUC
kill
