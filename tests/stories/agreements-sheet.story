# A spreadsheet has made 26 of an agreement's code 0026: it is still that one, also beside another 26. Who has
# typed GARA27 there makes a new one.
today 31/03/2026
begin in counter
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: 0026
fill Descrizione: Mense
fill Cliente: C00003
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 500
fill-cell 1 Vendita: 21
keys Ctrl+S
keys Escape
keys Ctrl+N
fill Codice: 26
fill Descrizione: Scuole
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 50
fill-cell 1 Vendita: 18
keys Ctrl+S
keys Escape
close
choose Manutenzione > Esporta…
pick Archivio: Accordi quadro
file ~/q.txt
press Esporta
press Avvia
see Schede esportate: 2
keys Return
close

change file q.txt: 	0026	 => |26|
choose Manutenzione > Importa…
pick Archivio: Accordi quadro
file ~/q.txt
press Importa
press Avvia
see Schede importate: 0, Errori: 0, Warning: 0
keys Return
close
change file q.txt: 	21,00	 => |19,00|
change file q.txt: 	26	Scuole => |GARA27|Scuole
choose Manutenzione > Importa…
pick Archivio: Accordi quadro
file ~/q.txt
press Importa
press Avvia
see Schede importate: 2, Errori: 0
keys Return
close
choose Vendite > Accordi quadro
rows 3
open Mense
cell 1 Vendita: 19,00
close
open Scuole
cell 1 Articolo: TAZ
cell 1 Vendita: 18,00
choose Archivi > Chiudi tutte le finestre

# One that somebody has typed in a sheet holds for its customer by itself
make file typed.txt: TYPE|Codice|Cliente;TYPE|Accordo|Riga|Articolo|Prezzo di vendita;1|BAR26|C00001;2|1|1|MAC|170,00
choose Manutenzione > Importa…
pick Archivio: Accordi quadro
file ~/typed.txt
press Importa
press Avvia
see Schede importate: 1, Errori: 0
keys Return
close
choose Vendite > Accordi quadro
open BAR26
field Automatico: Sì
quit
