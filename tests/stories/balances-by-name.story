# Who opens the balances has the customers' names and the codes of the program before, not Norvo's.
today 05/01/2026
begin in emilia
choose Archivi > Clienti e fornitori
open C00002
press Modifica
press Riferimenti e sedi
fill Codice alternativo: 4711
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
make file apertura.txt: TYPE|MODT|MOCA;TYPE|RNDA|RNAV|RNID|RNIA;1|01/01/2026|APE;2|Bar Aurora|90.01.001|1000,00|1000,00;2|4711|90.01.001|500,00|500,00;1|01/01/2026|APE;2|Bar Tramonto Sul Mare|90.01.001|70,00|70,00
choose Manutenzione > Importa…
pick Archivio: Prima nota
file ~/apertura.txt
press Importa
press Avvia
see importate: 1, Errori: 1
written *.err: Bar Tramonto Sul Mare
keys Return
close
choose Contabilità > Prima nota
open APE
cell 1 Conto dare: C00001
cell 2 Conto dare: C00002
